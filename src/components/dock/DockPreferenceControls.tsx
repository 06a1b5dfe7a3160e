/*
 * Lets the user choose which of two features sits in the dock, as a radio group that saves on
 * press. The value and its loading, saving and error states all come from useDockPreference; this
 * component keeps none itself. A press calls save, and the mark moves when the preference's value
 * changes, not by the press itself. The line below the choices reports progress, and a retry
 * button appears only when the first reading has failed.
 */
import { Pressable, Text, View } from 'react-native';
import { createThemedStyles, font, Icon, iconSize, radius, spacing, useAppTheme } from '@/components/ui';
import type { AccountPreference } from '@/session/useAccountPreference';
import { type DockPreference, useDockPreference } from './DockPreferenceProvider';

/**
 * The literal types kept by as const let each value go to save and each icon to Icon without a
 * cast.
 */
const CHOICES = [
  { value: 'learning', label: '学习', description: '刷题、背词，继续你的学习计划', icon: 'school-outline' },
  { value: 'bookkeeping', label: '记账', description: '记一笔收支，查看账本与统计', icon: 'wallet-outline' },
] as const;

/**
 * The order matters: an error wins over saving, and saving over ready. With an error while ready
 * is false, the user sees the error rather than the reading message, next to the retry button.
 */
function statusText({ error, saving, ready }: AccountPreference<DockPreference>) {
  if (error) return error;
  if (saving) return '正在保存…';
  return ready ? '自动保存 · 另一个功能仍在“全部功能”中' : '正在读取…';
}

/** The choice of what the dock's right-most place holds; it saves itself. */
export function DockPreferenceControls({ compact = false }: { compact?: boolean }) {
  // The compact form uses a smaller, muted heading and drops the hint under it; the choices and
  // the status line are the same in both.
  const { colors } = useAppTheme();
  const preference = useDockPreference();
  // Locked until the stored value has been read, so a press cannot replace a choice not yet known,
  // and locked again while a save runs, so two saves started here do not overlap. After a failed
  // save with ready still true, the choices open again and pressing one is the way to retry.
  const disabled = !preference.ready || preference.saving;
  return (
    <View style={styles.controls}>
      <Text style={compact ? styles.label : styles.title}>底部常用功能</Text>
      {compact ? null : <Text style={styles.hint}>把常用的功能放在底部最右侧。</Text>}
      <View accessibilityRole="radiogroup" style={styles.choices}>
        {CHOICES.map(({ value, label, description, icon }) => {
          // Compared with the held value at each drawing. If that value matches neither choice,
          // neither is marked. The same flag drives the border, the icon colour, the dot and what
          // a screen reader is told.
          const checked = preference.value === value;
          return (
            <Pressable
              key={value}
              accessibilityRole="radio"
              accessibilityLabel={`${label}，${description}`}
              accessibilityState={{ checked, disabled }}
              aria-checked={checked}
              disabled={disabled}
              onPress={() => preference.save(value)}
              style={({ pressed }) => [
                styles.choice,
                checked && styles.chosen,
                disabled && styles.disabled,
                pressed && styles.pressed,
              ]}
            >
              <Icon name={icon} size={iconSize.lg} color={checked ? colors.brand : colors.muted} />
              <View style={styles.texts}>
                <Text style={styles.choiceLabel}>{label}</Text>
                <Text style={styles.hint}>{description}</Text>
              </View>
              <View style={[styles.radio, checked && styles.radioChosen]}>
                {checked ? <View style={styles.dot} /> : null}
              </View>
            </Pressable>
          );
        })}
      </View>
      <Text accessibilityLiveRegion="polite" style={preference.error ? styles.error : styles.status}>
        {statusText(preference)}
      </Text>
      {preference.error && !preference.ready ? (
        <Pressable accessibilityRole="button" onPress={preference.reload} style={styles.retry}>
          <Text style={styles.retryText}>重新读取</Text>
        </Pressable>
      ) : null}
    </View>
  );
}

/**
 * When a choice is chosen, disabled and pressed at once, the later entries in its style list win:
 * pressed sets the opacity to 0.8 over the 0.6 of disabled. The text column takes the free width,
 * which keeps the radio mark at the right edge, and the retry link is at least 44 high so it is
 * easy to hit.
 */
const styles = createThemedStyles((colors) => ({
  controls: { gap: spacing.sm },
  title: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  label: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.muted },
  choices: { gap: spacing.sm },
  choice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: 60,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.md,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  chosen: { borderColor: colors.brand, backgroundColor: colors.brandTint },
  disabled: { opacity: 0.6 },
  pressed: { opacity: 0.8 },
  texts: { flex: 1, gap: 2 },
  choiceLabel: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  hint: { fontSize: font.small, lineHeight: 18, color: colors.muted },
  radio: {
    width: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: colors.faint,
    borderRadius: radius.pill,
  },
  radioChosen: { borderColor: colors.brand },
  dot: { width: 10, height: 10, borderRadius: radius.pill, backgroundColor: colors.brand },
  status: { fontSize: font.tiny, color: colors.muted },
  error: { fontSize: font.tiny, color: colors.dangerText },
  retry: { alignSelf: 'flex-start', minHeight: 44, justifyContent: 'center' },
  retryText: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.brand },
}));
