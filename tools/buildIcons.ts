import { buildIconFont } from './iconFont';

await buildIconFont();
