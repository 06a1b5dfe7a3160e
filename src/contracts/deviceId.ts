/** Names one installation of the app. It stands alone here because the start of the app needs nothing else of the sync. */
export const DEVICE_ID = /^[A-Za-z0-9][A-Za-z0-9._:-]{15,127}$/;
