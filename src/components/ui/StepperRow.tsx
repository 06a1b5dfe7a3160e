/*
 * Puts the shared row head beside a `Stepper`, passing the stepper's props through untouched.
 */
import { View } from 'react-native';
import { RowHead, type RowHeadProps, rowStyles as styles } from './rowParts';
import { Stepper, type StepperProps } from './Stepper';
import { useAppTheme } from './ThemeProvider';

/**
 * The labels become optional because the row can build them from its title: “次数” gives “减少次数” and
 * “增加次数”. A given label replaces only its own side.
 */
type StepperRowProps = Omit<RowHeadProps, 'attention'> &
  Omit<StepperProps, 'lessLabel' | 'moreLabel'> & { lessLabel?: string; moreLabel?: string; last?: boolean };

/** A row whose value a few presses set. */
export function StepperRow({ title, subtitle, icon, tone, last, lessLabel, moreLabel, ...stepper }: StepperRowProps) {
  useAppTheme();
  return (
    <View style={[styles.row, !last && styles.line]}>
      <RowHead title={title} subtitle={subtitle} icon={icon} tone={tone} />
      <Stepper lessLabel={lessLabel ?? `减少${title}`} moreLabel={moreLabel ?? `增加${title}`} {...stepper} />
    </View>
  );
}
