/*
 * Lets the user type or step an hour and a minute and hands the result back as one time string.
 * The two fields are held as text, and on each render they are combined into a time that is empty
 * as long as they don't form a valid one. That result decides the hint and whether the confirm
 * button works. Every way out goes through one close function, which lets a single callback
 * through.
 */
import { useRef, useState } from 'react';
import { Keyboard, Pressable, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Button } from './Button';
import { ModalLayer } from './ModalLayer';
import { TextField } from './TextField';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, radius, spacing } from './theme';
import { accentWash } from './themeGrounds';
import { fieldsFromTime, stepField, timeFromFields, typedDigits } from './timeOfDay';

/**
 * Each mounting ends in at most one of the two callbacks, called once.
 */
type AppTimePickerProps = {
  /** HH:MM */
  value: string;
  title?: string;
  onConfirm(time: string): void;
  onCancel(): void;
};

/** Asks for a time of day. It is open for as long as it is mounted; the owner removes it in both callbacks. */
export function AppTimePicker({ value, title = '选择时间', onConfirm, onCancel }: AppTimePickerProps) {
  useAppTheme();
  const { top, bottom } = useSafeAreaInsets();
  // Read from value on the first render only, so a later change of the prop doesn't overwrite what
  // was typed. Text rather than numbers lets a field be empty or half typed.
  const [[hour, minute], setFields] = useState(() => fieldsFromTime(value));
  // A ref rather than state, because it changes at once: a second press before the next render
  // already finds it set.
  const closed = useRef(false);
  const time = timeFromFields(hour, minute);

  // The keyboard is put away before the owner is told, since the owner then removes the picker
  // along with its focused field.
  function close(tell: () => void) {
    if (closed.current) return;
    closed.current = true;
    Keyboard.dismiss();
    tell();
  }

  // A request to close, such as the back button, first only hides an open keyboard; the next one
  // cancels. The cancel button skips that step. Confirming tests the time again, which also
  // assures the compiler that it isn't empty.
  return (
    <ModalLayer
      visible
      onRequestClose={() => (Keyboard.isVisible() ? Keyboard.dismiss() : close(onCancel))}
      animation="fade"
      label={title}
      backdropLabel="取消时间选择"
      style={[styles.place, { paddingTop: Math.max(12, top), paddingBottom: Math.max(12, bottom) }]}
    >
      <ScrollView keyboardShouldPersistTaps="handled" style={styles.panel} contentContainerStyle={styles.content}>
        <Text accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
        <Text accessibilityLiveRegion="polite" style={[styles.hint, !time && styles.wrong]}>
          {time ? '24 小时制 · 可输入数字，也可点按调整' : '小时填 0–23，分钟填 0–59。'}
        </Text>
        <View style={styles.fields}>
          <NumberField label="小时" modulus={24} value={hour} onChange={(text) => setFields([text, minute])} />
          <NumberField label="分钟" modulus={60} value={minute} onChange={(text) => setFields([hour, text])} />
        </View>
        <View style={styles.buttons}>
          <Button label="取消" variant="ghost" onPress={() => close(onCancel)} style={[styles.button, styles.cancel]} />
          <Button
            label="确定时间"
            disabled={!time}
            onPress={() => time && close(() => onConfirm(time))}
            style={styles.button}
          />
        </View>
      </ScrollView>
    </ModalLayer>
  );
}

/**
 * The modulus is the count of values, one more than the highest: 24 is read out as 0 to 23, and 60
 * as 0 to 59.
 */
type NumberFieldProps = { label: string; modulus: 24 | 60; value: string; onChange(text: string): void };

function NumberField({ label, modulus, value, onChange }: NumberFieldProps) {
  useAppTheme();
  // The spoken name joins the verb and the field's label, as the drawn sign alone would say
  // neither. The step starts from the text as it stands, which may be unfinished, so stepField has
  // to cope with that.
  const stepper = (name: string, face: string, step: 1 | -1) => (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${name}${label}`}
      onPress={() => onChange(stepField(value, step, modulus))}
      style={({ pressed }) => [styles.stepper, pressed && styles.pressed]}
    >
      <Text style={styles.stepperText}>{face}</Text>
    </Pressable>
  );
  // Typed text passes through typedDigits before it reaches the state. Focusing selects the old
  // number, so typing replaces it instead of adding to it.
  return (
    <View style={styles.field}>
      <TextField
        label={label}
        value={value}
        onChangeText={(text) => onChange(typedDigits(text))}
        accessibilityLabel={`${label}，0 到 ${modulus - 1}`}
        keyboardType="number-pad"
        returnKeyType="done"
        selectTextOnFocus
        onSubmitEditing={Keyboard.dismiss}
        inputStyle={styles.number}
      />
      <View style={styles.steppers}>
        {stepper('减少', '−', -1)}
        {stepper('增加', '+', 1)}
      </View>
    </View>
  );
}

/**
 * Tabular figures are equally wide, so the centred number doesn't shift as it is stepped from 11
 * to 12.
 */
const styles = createThemedStyles((colors) => ({
  place: { alignItems: 'center', justifyContent: 'center', paddingHorizontal: 12 },
  panel: { width: '100%', maxWidth: 420, flexGrow: 0, borderRadius: radius.xl, backgroundColor: colors.surface },
  content: { gap: spacing.md, padding: spacing.xl },
  title: { fontSize: font.h2, fontWeight: font.w_bold, color: colors.ink },
  hint: { fontSize: font.small, color: colors.muted },
  wrong: { color: colors.dangerText },
  fields: { flexDirection: 'row', gap: spacing.md },
  field: { flex: 1, gap: spacing.sm },
  number: { paddingVertical: spacing.md, fontSize: 32, fontVariant: ['tabular-nums'], textAlign: 'center' },
  steppers: { flexDirection: 'row', gap: spacing.sm },
  stepper: {
    flex: 1,
    minHeight: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.md,
    backgroundColor: accentWash(colors),
  },
  pressed: { opacity: 0.7 },
  stepperText: { fontSize: 22, color: colors.brandDark },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.md, marginTop: spacing.sm },
  button: { flex: 1, minWidth: 100 },
  cancel: { backgroundColor: colors.cardTint },
}));
