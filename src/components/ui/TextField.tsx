import { type ReactNode, type Ref, useId, useImperativeHandle, useRef, useState } from 'react';
import {
  Platform,
  Pressable,
  type StyleProp,
  Text,
  TextInput,
  type TextInputProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { Icon } from './Icon';
import { useTextDraft } from './TextFieldDraft';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, iconSize, radius, spacing } from './theme';
import { controlEdge } from './themeGrounds';

export type TextFieldProps = Omit<TextInputProps, 'value' | 'defaultValue' | 'onChange' | 'style' | 'blurOnSubmit'> & {
  value: string;
  /** Gets the text as it is typed, never longer than `maxLength`. */
  onChangeText?(text: string): void;
  /** Stands above the field and names it, unless an `accessibilityLabel` does. One of the two is needed. */
  label?: string;
  /** What is wrong with the text; takes the place of the hint. */
  error?: string | null;
  hint?: string;
  left?: ReactNode;
  /** Stands at the end; for a hidden text it takes the place of the button that shows it. */
  right?: ReactNode;
  /** Without border and ground, for a field inside something that has its own. */
  bare?: boolean;
  style?: StyleProp<ViewStyle>;
  /** The box around text and accessories. */
  boxStyle?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
  ref?: Ref<TextInput>;
};

/**
 * The one text field of the app. Input methods are safe in it: Enter that confirms a composed word submits nothing, and
 * the text stays what was typed while its owner catches up. A multiline field grows with its text; limit it by a
 * `maxHeight` in `inputStyle`.
 */
export function TextField({
  value,
  onChangeText,
  maxLength,
  label,
  error,
  hint,
  left,
  right,
  bare,
  style,
  boxStyle,
  inputStyle,
  secureTextEntry,
  multiline,
  submitBehavior,
  onFocus,
  onBlur,
  ref,
  ...rest
}: TextFieldProps) {
  const { colors } = useAppTheme();
  const input = useRef<TextInput>(null);
  useImperativeHandle(ref, () => input.current as TextInput);
  const { draft, change } = useTextDraft(input, { value, onChangeText, maxLength });
  const [focused, setFocused] = useState(false);
  const [revealed, setRevealed] = useState(false);
  const id = useId();
  const note = error || hint;
  const described = { 'aria-invalid': !!error, 'aria-describedby': note ? `${id}note` : undefined };
  // Browsers know the older name only.
  const onSubmit =
    Platform.OS === 'web' && submitBehavior ? { blurOnSubmit: submitBehavior === 'blurAndSubmit' } : { submitBehavior };

  return (
    <View style={[styles.field, style]}>
      {label ? (
        <Text nativeID={`${id}label`} style={styles.label}>
          {label}
        </Text>
      ) : null}
      <View
        style={[
          styles.box,
          !bare && styles.framed,
          !bare && focused && styles.focused,
          !bare && !!error && styles.wrong,
          rest.editable === false && styles.disabled,
          boxStyle,
        ]}
      >
        {left}
        <TextInput
          accessibilityLabelledBy={label && !rest.accessibilityLabel ? `${id}label` : undefined}
          placeholderTextColor={colors.faint}
          selectionColor={colors.brandSoft}
          underlineColorAndroid="transparent"
          {...rest}
          {...described}
          {...onSubmit}
          ref={input}
          value={draft}
          onChangeText={change}
          multiline={multiline}
          secureTextEntry={secureTextEntry && !revealed}
          onFocus={(event) => {
            setFocused(true);
            onFocus?.(event);
          }}
          onBlur={(event) => {
            setFocused(false);
            onBlur?.(event);
          }}
          style={[styles.input, multiline && styles.multiline, inputStyle]}
        />
        {secureTextEntry && !right ? (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={revealed ? '隐藏密码' : '显示密码'}
            onPress={() => setRevealed(!revealed)}
            style={styles.eye}
          >
            <Icon name={revealed ? 'eye-off-outline' : 'eye-outline'} size={iconSize.lg} color={colors.muted} />
          </Pressable>
        ) : null}
        {right}
      </View>
      {note ? (
        <Text
          nativeID={`${id}note`}
          accessibilityLiveRegion={error ? 'polite' : 'none'}
          style={[styles.note, !!error && styles.errorText]}
        >
          {note}
        </Text>
      ) : null}
    </View>
  );
}

/** Lets a browser do what phones do by themselves: grow the field with its text. */
const grows = { fieldSizing: 'content' } as ViewStyle;

/** The box shows the focus. Phones draw no outline by themselves and log an error at this value. */
const noOutline = Platform.OS === 'web' ? ({ outlineStyle: 'none' } as unknown as ViewStyle) : null;

const styles = createThemedStyles((colors) => ({
  field: { gap: 6 },
  label: { color: colors.inkSoft, fontSize: font.small, lineHeight: 18, fontWeight: font.w_medium },
  box: { flexDirection: 'row', alignItems: 'center', minHeight: 44 },
  framed: {
    minHeight: 48,
    borderWidth: 1,
    borderColor: controlEdge(colors),
    borderRadius: radius.md,
    backgroundColor: colors.cardTint,
    overflow: 'hidden',
  },
  focused: { borderColor: colors.brand, backgroundColor: colors.surface },
  wrong: { borderColor: colors.danger },
  disabled: { opacity: 0.6 },
  input: {
    flex: 1,
    minWidth: 0,
    alignSelf: 'stretch',
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    color: colors.ink,
    // Smaller text makes phone browsers zoom into the field.
    fontSize: font.h3,
    ...noOutline,
  },
  multiline: { minHeight: 96, paddingVertical: spacing.md, lineHeight: 24, textAlignVertical: 'top', ...grows },
  eye: { width: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
  note: { color: colors.muted, fontSize: font.small, lineHeight: 18 },
  errorText: { color: colors.dangerText },
}));
