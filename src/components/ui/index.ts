// The kit in one place, for screens. Its pieces live in files of their own.
export { userFacingErrorMessage, userFacingErrorNotice } from '@/api/userFacingError';
export { AppDialog, type AppDialogApi, useAppDialog } from './AppDialog';
export { AppHeader, GlassHeaderScreen, HEADER_CONTENT_INSET } from './AppHeader';
export { Button, type ButtonProps } from './Button';
export { DisclosureNote, ScrollableModalCard } from './disclosures';
export { AppActionSheet, AppBottomSheet } from './sheets';
export { EmptyState, ErrorView } from './states';
export { Card, Chip, FeatureGuideCard, Screen, SectionHeader } from './surfaces';
export { colors, font, glassSurface, radius, shadow, spacing } from './theme';
