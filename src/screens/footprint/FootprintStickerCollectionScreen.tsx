/*
 * The title is set here, the rest by `notHereYet`.
 */
import { notHereYet } from '@/components/NotHereYet';

export const FootprintStickerCollectionScreen = notHereYet('珀珀彩蛋册');
