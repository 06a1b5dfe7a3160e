import { createContext, useContext } from 'react';

/** What lies above the session and the theme knows of them, so that its notices fit the user. */
export type ServerAvailabilityExperience = {
  signedIn: boolean;
  /** The outfit that the pet wears. */
  mipoSkinId: string;
  themeId: string;
  /** Rises each time the server has come back. */
  recoverySequence: number;
  reportSignedIn(signedIn: boolean): void;
  reportMipoSkinId(skinId: string | null | undefined): void;
  reportThemeId(themeId: string | null | undefined): void;
};

export const ServerAvailabilityContext = createContext<ServerAvailabilityExperience>({
  signedIn: false,
  mipoSkinId: 'sprout',
  themeId: 'sprout',
  recoverySequence: 0,
  reportSignedIn() {},
  reportMipoSkinId() {},
  reportThemeId() {},
});

export const useServerAvailabilityExperience = () => useContext(ServerAvailabilityContext);
