/*
 * Posts semantic searches and engagement records, and reads the trending features with a limit
 * fixed at 8.
 */
import { call } from '../call';

export const features = {
  searchFeaturesSemantically: (token: string, query: string) =>
    call('POST', '/features/search/semantic', token, { query }),
  getTrendingFeatures: (token: string) => call('GET', '/features/trending?limit=8', token),
  recordFeatureEngagement: (token: string, engagement: object) =>
    call('POST', '/features/engagement', token, engagement),
};
