/**
 * The one door to the kit. Each piece lives in a file of its own name, which the pieces themselves import.
 *
 * Only the lists and `LongTextField` stand beside it, to be imported by file: they bring packages that the app's start
 * can do without.
 */
export { userFacingErrorMessage, userFacingErrorNotice } from '@/api/userFacingError';
export {
  AppActionSheet,
  type AppActionSheetAction,
  type AppActionSheetProps,
  type AppActionSheetTone,
} from './AppActionSheet';
export { AppAlertHost } from './AppAlert';
export { AppBottomSheet, type AppBottomSheetProps } from './AppBottomSheet';
export { AppDatePicker } from './AppDatePicker';
export { AppDialog, type AppDialogApi, useAppDialog } from './AppDialog';
export { AppHeader, HEADER_CONTENT_INSET } from './AppHeader';
export { AppTimePicker } from './AppTimePicker';
export { AppAlert, type AppAlertButton, type AppAlertOptions } from './alertQueue';
export { Button, type ButtonProps } from './Button';
export { Card } from './Card';
export { CheckRow } from './CheckRow';
export { Chip } from './Chip';
export { ChipRow } from './ChipRow';
export { DataState, type PageData } from './DataState';
export { DisclosureNote } from './DisclosureNote';
export { DockGlassPanel, PRODUCT_DOCK_GLASS_PRESET } from './DockGlassPanel';
export type { AppDialogAction, AppDialogRequest, AppDialogTone } from './dialogModel';
export { dragToHideKeyboard } from './dragToHideKeyboard';
export { EmptyState } from './EmptyState';
export { ErrorLine } from './ErrorLine';
export { ErrorView } from './ErrorView';
export { FeatureGuideCard } from './FeatureGuideCard';
export { FormSheet } from './FormSheet';
export { useDeferredFocusEffect, waitForInteractions } from './focusHelpers';
export { GlassHeaderScreen } from './GlassHeaderScreen';
export { Icon, type IconName } from './Icon';
export { ModalLayer } from './ModalLayer';
export { NavRow } from './NavRow';
export { OptionSelector } from './OptionSelector';
export { PickerModal } from './PickerModal';
export { ProgressBar } from './ProgressBar';
export type { PickerOption } from './pickerOptions';
export { RadioRow } from './RadioRow';
export { RoundButton } from './RoundButton';
export { RowGroup } from './RowGroup';
export {
  type ResponsiveLayout,
  resolveFeedbackResponsiveLayout,
  resolveResponsiveLayout,
  useResponsiveLayout,
} from './responsive';
export { Screen } from './Screen';
export { ScrollableModalCard } from './ScrollableModalCard';
export { SearchField } from './SearchField';
export { SectionHeader } from './SectionHeader';
export { SelectorRow } from './SelectorRow';
export { SettingsDisclosure } from './SettingsDisclosure';
export { Stepper } from './Stepper';
export { StepperRow } from './StepperRow';
export { Switch } from './Switch';
export { SwitchRow } from './SwitchRow';
export { type TabChoice, Tabs } from './Tabs';
export { TextField, type TextFieldProps } from './TextField';
export { TextLink } from './TextLink';
export { AppThemeProvider, ThemeInSight, useAppTheme } from './ThemeProvider';
export {
  type AppThemeColors,
  bubbleSize,
  colors,
  createThemedStyles,
  font,
  glassSurface,
  iconSize,
  radius,
  resolveAppTheme,
  shadow,
  spacing,
} from './theme';
export { accentWash, assistantGround, controlEdge, pageText } from './themeGrounds';
export { useBackCloses } from './useBackCloses';
export { type ToastApi, useToast } from './useToast';
