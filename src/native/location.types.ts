import type { Permission } from './permissions';

export type LocationPermission = Permission & {
  /** How exact a position the user allows, once granted. */
  android?: { accuracy: 'fine' | 'coarse' | 'none' };
};

export type DevicePosition = { coords: { latitude: number; longitude: number } };

export type GeocodedAddress = {
  city?: string | null;
  district?: string | null;
  subregion?: string | null;
  region?: string | null;
  street?: string | null;
  streetNumber?: string | null;
  name?: string | null;
  formattedAddress?: string | null;
};

/** Why the app asks, in the system's own dialog. */
export type Rationale = { title: string; message: string; buttonPositive: string; buttonNegative?: string };

/** The place of the phone while the app is in front. */
export interface DeviceLocation {
  servicesEnabled(): Promise<boolean>;
  permission(): Promise<LocationPermission>;
  /** Lets the user choose between an exact and a rough position. */
  requestPermission(): Promise<LocationPermission>;
  /** Asks for a rough position only. */
  requestCoarsePermission(rationale: Rationale): Promise<'granted' | 'denied' | 'never_ask_again'>;
  /** Ages in milliseconds, accuracy in metres. */
  lastKnown(options: { maxAge: number; requiredAccuracy: number }): Promise<DevicePosition | null>;
  current(options: { accuracy: 'lowest' | 'balanced'; mayShowSettingsDialog: boolean }): Promise<DevicePosition>;
  /** Addresses of a position, nearest first. A browser knows none. */
  reverseGeocode(position: { latitude: number; longitude: number }): Promise<GeocodedAddress[]>;
}
