/*
 * Reads the weather provider's status, cities, preferences and forecast, and saves the preferences
 * with a PUT.
 */
import { call, seg } from '../call';

export const weather = {
  getWeatherProviderStatus: (token: string) => call('GET', '/weather/provider-status', token),
  searchWeatherCities: (token: string, query: string) => call('GET', `/weather/cities?q=${seg(query)}`, token),
  getWeatherPreferences: (token: string) => call('GET', '/weather/preferences', token),
  updateWeatherPreferences: (token: string, prefs: object) => call('PUT', '/weather/preferences', token, prefs),
  // A missing or empty city leaves the whole query out, so the server gets `/weather/forecast`
  // with no place named.
  getWeatherForecast: (token: string, city?: string) =>
    call('GET', `/weather/forecast${city ? `?city=${seg(city)}` : ''}`, token),
};
