/*
 * Draws one card of an envelope from top to bottom: heading with badge, body, figures, then a
 * practice question or a list of items, and a source where it differs from the envelope's. Parts
 * without data are left out. A weather report changes the heading and the figures, using a visual
 * and a detail callback that the panel prepared for the whole report. Nothing is stored here;
 * answers and presses pass through to the owner by way of the props.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { createThemedStyles, font, Icon, iconSize, radius, spacing, useAppTheme } from '@/components/ui';
import {
  type ChatSkillCard,
  type ChatSkillMetric,
  type ChatSkillSource,
  chatSkillSourceText,
  metricsPreferRows,
} from '@/contracts/skillEnvelope';
import { splitWeatherCardHeading, type WeatherVisual } from '@/weather/weatherVisuals';
import type { SkillEnvelopeCardProps } from './SkillEnvelopeCard';
import { SkillPractice } from './SkillPractice';

/**
 * Without `openDetail` the third figure is drawn like the others.
 */
type Weather = { visual: WeatherVisual; openDetail?: () => void };

/**
 * Taken from the props of the outer card, so the two cannot drift apart. That module imports this
 * one, but only its type is imported back, so there is no import cycle at run time.
 */
type SkillInfoCardProps = Pick<
  SkillEnvelopeCardProps,
  'sending' | 'practiceAnswers' | 'onPracticeSelect' | 'onPracticeSubmit'
> & {
  card: ChatSkillCard;
  /**
   * Needed only for comparison; the panel prints it once below the cards.
   */
  envelopeSource: ChatSkillSource;
  /** Set on the cards of a weather report. */
  weather?: Weather;
};

/**
 * The rest object `practice` holds the sending flag, the answers and the two callbacks. It goes
 * whole to the practice question, and the figures take only the flag from it.
 */
export function SkillInfoCard({ card, envelopeSource, weather, ...practice }: SkillInfoCardProps) {
  useAppTheme();
  // A practice question changes two things: the badge moves from beside the title to a line above
  // it, and the items are not drawn even if the card has them.
  const { type, title, body, badge, metrics, items, practiceQuestion, source } = card;
  // Knowledge cards are meant for reading at length and get larger text: the body goes from
  // `font.body` to `font.h3`.
  const isKnowledge = type === 'knowledge';
  // Undefined when the card has no source. The comparison below is between texts, not objects, so
  // a source that reads the same as the envelope's is not shown again.
  const ownSource = source && chatSkillSourceText(source);
  return (
    <View style={[styles.card, isKnowledge && styles.knowledge, type === 'confirmation' && styles.confirmation]}>
      {practiceQuestion && badge ? <Badge text={badge} /> : null}
      <View style={styles.heading}>
        {weather ? (
          <WeatherHeading title={title} visual={weather.visual} />
        ) : (
          <Text style={[styles.title, isKnowledge && styles.knowledgeTitle]}>{title}</Text>
        )}
        {!practiceQuestion && badge ? <Badge text={badge} /> : null}
      </View>
      {body ? <Text style={[styles.body, isKnowledge && styles.knowledgeBody]}>{body}</Text> : null}
      {metrics ? <Metrics metrics={metrics} weather={weather} sending={practice.sending} /> : null}
      {practiceQuestion ? (
        <SkillPractice question={practiceQuestion} {...practice} />
      ) : (
        items?.map(({ label, value, detail }, at) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: labels may repeat
          <View key={at} style={styles.item}>
            <Text style={styles.itemLabel}>{label}</Text>
            {value ? <Text style={styles.body}>{value}</Text> : null}
            {detail ? <Text style={styles.small}>{detail}</Text> : null}
          </View>
        ))
      )}
      {ownSource && ownSource !== chatSkillSourceText(envelopeSource) ? (
        <Text style={styles.small}>{ownSource}</Text>
      ) : null}
    </View>
  );
}

/**
 * Held to half the width and two lines, so that a long badge leaves room for the title beside it.
 */
function Badge({ text }: { text: string }) {
  useAppTheme();
  return (
    <View style={styles.badge}>
      <Text numberOfLines={2} style={styles.badgeText}>
        {text}
      </Text>
    </View>
  );
}

/**
 * The icon follows `visual`, which stands for the whole report, and not the condition in this
 * title, so the two can differ. The icon has a label of its own for screen readers.
 */
function WeatherHeading({ title, visual }: { title: string; visual: WeatherVisual }) {
  useAppTheme();
  // The condition may be empty; the heading then ends with the icon.
  const { location, condition } = splitWeatherCardHeading(title);
  return (
    <View style={styles.weather}>
      <Text numberOfLines={2} style={[styles.title, styles.location]}>
        {location}
      </Text>
      <View style={[styles.weatherBubble, { backgroundColor: visual.tint }]}>
        <Icon name={visual.icon} size={17} color={visual.color} label={visual.accessibilityLabel} />
      </View>
      {condition ? (
        <Text numberOfLines={1} style={styles.condition}>
          {condition}
        </Text>
      ) : null}
    </View>
  );
}

// ── Figures ──────────────────────────────────────────────────────────────────────────────────────────────────────────

type MetricsProps = { metrics: readonly ChatSkillMetric[]; weather?: Weather; sending: boolean };

/**
 * Lays out the figures and, in a weather report with a way to more, gives the third place (index
 * 2) to the detail button. With temperature, rain and humidity, the first two are drawn and
 * humidity gives way to the button.
 */
function Metrics({ metrics, weather, sending }: MetricsProps) {
  useAppTheme();
  // Weather comes first, so `metricsPreferRows` is asked only about other cards. One layout holds
  // for all figures of a card, since the container and its children have to fit each other.
  const layout = weather ? 'weather' : metricsPreferRows(metrics) ? 'rows' : 'tiles';
  return (
    <View style={layout === 'rows' ? styles.rows : layout === 'weather' ? styles.line : styles.tiles}>
      {metrics.map((metric, at) =>
        at === 2 && weather?.openDetail ? (
          <WeatherDetail key="detail" disabled={sending} onPress={weather.openDetail} />
        ) : (
          // biome-ignore lint/suspicious/noArrayIndexKey: labels may repeat
          <Metric key={at} metric={metric} layout={layout} />
        ),
      )}
    </View>
  );
}

/**
 * Turns a tone into the name of a style below; the three styles set nothing but the colour, so
 * they can be laid over the value of any layout.
 */
const TONES = { positive: 'good', warning: 'careful', default: 'value' } as const;

/**
 * Rows put the label on the left and the value on the right, while the other two layouts share one
 * upright tile.
 */
function Metric({ metric, layout }: { metric: ChatSkillMetric; layout: 'weather' | 'rows' | 'tiles' }) {
  useAppTheme();
  // A figure without a tone ends up as `value`, the plain ink colour.
  const { label, value, detail, tone = 'default' } = metric;
  if (layout === 'rows') {
    return (
      <View style={styles.metricRow}>
        <View style={styles.fill}>
          <Text numberOfLines={2} style={styles.metricLabel}>
            {label}
          </Text>
          {detail ? (
            <Text numberOfLines={2} style={styles.small}>
              {detail}
            </Text>
          ) : null}
        </View>
        <Text numberOfLines={1} style={[styles.rowValue, styles[TONES[tone]]]}>
          {value}
        </Text>
      </View>
    );
  }
  // The line limits swap with the layout: a weather tile gives one line to the label and two to
  // the value, a plain tile two to the label and one to the value, which is set in larger type.
  const isWeather = layout === 'weather';
  return (
    <View style={[styles.tile, isWeather ? styles.third : styles.halfTile]}>
      <Text numberOfLines={isWeather ? 1 : 2} style={[styles.small, isWeather && styles.centred]}>
        {label}
      </Text>
      <Text
        numberOfLines={isWeather ? 2 : 1}
        style={[isWeather ? styles.weatherValue : styles.tileValue, styles[TONES[tone]]]}
      >
        {value}
      </Text>
      {detail ? (
        <Text numberOfLines={2} style={[styles.small, isWeather && styles.centred]}>
          {detail}
        </Text>
      ) : null}
    </View>
  );
}

/**
 * Takes the place of a figure and so uses the same tile styles. `disabled` is set twice: the prop
 * blocks the press, and the accessibility state tells a screen reader about it.
 */
function WeatherDetail({ disabled, onPress }: { disabled: boolean; onPress(): void }) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="看24小时与7天天气"
      accessibilityHint="打开天气关怀详情"
      accessibilityState={{ disabled }}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.tile, styles.third, styles.detail, (disabled || pressed) && styles.faded]}
    >
      <Icon name="time-outline" size={iconSize.md} color={colors.brand} />
      <Text style={styles.detailText}>看24小时与7天</Text>
    </Pressable>
  );
}

/**
 * Many of these are laid over one another in arrays, where the later one wins: `knowledge` and
 * `confirmation` replace the border and ground of `card`, and `detail` the ground of `tile`.
 * `halfTile` starts at 44%, so two fit in a row and a third wraps (3 × 44 = 132%); alone in its
 * row, it grows to the full width.
 */
const styles = createThemedStyles((colors) => ({
  card: {
    gap: spacing.sm,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.md,
    backgroundColor: colors.cardTint,
  },
  knowledge: { borderColor: colors.infoTint, backgroundColor: colors.surface },
  confirmation: { borderColor: colors.warning, backgroundColor: colors.warningTint },
  heading: { flexDirection: 'row', alignItems: 'flex-start', justifyContent: 'space-between', gap: spacing.sm },
  title: { flexShrink: 1, fontSize: font.body, lineHeight: 21, fontWeight: font.w_bold, color: colors.ink },
  knowledgeTitle: { fontSize: font.h3, lineHeight: 23 },
  body: { fontSize: font.body, lineHeight: 22, color: colors.inkSoft },
  knowledgeBody: { fontSize: font.h3, lineHeight: 25, color: colors.ink },
  small: { fontSize: font.tiny, lineHeight: 17, color: colors.muted },
  badge: {
    alignSelf: 'flex-start',
    flexShrink: 0,
    maxWidth: '50%',
    paddingHorizontal: spacing.sm,
    paddingVertical: 2,
    borderRadius: radius.pill,
    backgroundColor: colors.infoTint,
  },
  badgeText: { fontSize: font.tiny, lineHeight: 17, fontWeight: font.w_semibold, color: colors.info },
  item: { gap: 2, paddingTop: spacing.sm, borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: colors.line },
  itemLabel: { fontSize: font.body, lineHeight: 21, fontWeight: font.w_semibold, color: colors.ink },
  weather: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  location: { flexShrink: 1 },
  weatherBubble: { width: 30, height: 30, alignItems: 'center', justifyContent: 'center', borderRadius: 15 },
  condition: { flexShrink: 1, fontSize: font.body, lineHeight: 21, color: colors.inkSoft },
  rows: { gap: spacing.sm },
  line: { flexDirection: 'row', gap: spacing.sm },
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  metricRow: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  fill: { flex: 1, minWidth: 0 },
  metricLabel: { fontSize: font.small, lineHeight: 19, color: colors.inkSoft },
  rowValue: { maxWidth: '60%', fontSize: font.body, lineHeight: 21, fontWeight: font.w_bold },
  tile: { gap: 2, padding: spacing.sm, borderRadius: radius.sm, backgroundColor: colors.surface },
  halfTile: { flexGrow: 1, flexBasis: '44%', minWidth: 0 },
  third: { flex: 1, minWidth: 0, alignItems: 'center' },
  centred: { textAlign: 'center' },
  tileValue: { fontSize: font.h1, lineHeight: 29, fontWeight: font.w_bold, fontVariant: ['tabular-nums'] },
  weatherValue: { fontSize: font.body, lineHeight: 20, fontWeight: font.w_semibold, textAlign: 'center' },
  value: { color: colors.ink },
  good: { color: colors.successText },
  careful: { color: colors.warning },
  detail: {
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: colors.brandSoft,
    backgroundColor: colors.brandTint,
  },
  detailText: {
    fontSize: font.tiny,
    lineHeight: 16,
    fontWeight: font.w_semibold,
    textAlign: 'center',
    color: colors.brandDark,
  },
  faded: { opacity: 0.6 },
}));
