/*
 * Makes the icon font and the page script, side by side.
 */
import { buildIconFont } from './iconFont';
import { buildPageScript } from './pageScript';

await Promise.all([buildIconFont(), buildPageScript()]);
