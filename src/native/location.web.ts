import type { DeviceLocation, DevicePosition, LocationPermission } from './location.types';

export type * from './location.types';

const ANY_AGE = Number.POSITIVE_INFINITY;

function locate(options: PositionOptions): Promise<GeolocationPosition> {
  return new Promise((resolve, reject) => {
    if (!navigator.geolocation) reject(new Error('This browser knows no position'));
    else navigator.geolocation.getCurrentPosition(resolve, reject, options);
  });
}

const positionOf = ({ coords }: GeolocationPosition): DevicePosition => ({
  coords: { latitude: coords.latitude, longitude: coords.longitude },
});

async function permission(): Promise<LocationPermission> {
  const state = await navigator.permissions
    ?.query({ name: 'geolocation' })
    .then((status) => status.state)
    .catch(() => 'prompt' as const);
  const granted = state === 'granted';
  return { granted, canAskAgain: state !== 'denied', android: { accuracy: granted ? 'fine' : 'none' } };
}

async function requestPermission(): Promise<LocationPermission> {
  // A browser asks when a position is wanted, and only then.
  await locate({ maximumAge: ANY_AGE, timeout: 30_000 }).catch(() => {});
  return permission();
}

export const deviceLocation: DeviceLocation = {
  servicesEnabled: async () => 'geolocation' in navigator,
  permission,
  requestPermission,
  async requestCoarsePermission() {
    const { granted, canAskAgain } = await requestPermission();
    if (granted) return 'granted';
    return canAskAgain ? 'denied' : 'never_ask_again';
  },
  lastKnown: ({ maxAge, requiredAccuracy }) =>
    locate({ maximumAge: maxAge, timeout: 0 }).then(
      (position) => (position.coords.accuracy <= requiredAccuracy ? positionOf(position) : null),
      () => null,
    ),
  current: async ({ accuracy }) => positionOf(await locate({ enableHighAccuracy: accuracy === 'balanced' })),
  reverseGeocode: async () => [],
};
