/*
 * Shows the dock preference controls, in their compact form, inside a bottom sheet whose
 * visibility the caller owns.
 */
import { AppBottomSheet } from '@/components/ui';
import { DockPreferenceControls } from './DockPreferenceControls';

export function DockPreferenceSheet({ visible, onClose }: { visible: boolean; onClose(): void }) {
  return (
    <AppBottomSheet visible={visible} onClose={onClose} title="底部常用功能" subtitle="把更常用的功能，放在最右侧">
      <DockPreferenceControls compact />
    </AppBottomSheet>
  );
}
