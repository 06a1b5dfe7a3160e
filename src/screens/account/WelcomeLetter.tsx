/*
 * Lays out the welcome letter as one scrolling page: a hero, an optional reading hint, the paper
 * with its paragraphs and a closing button. The text is cut into paragraphs once, when the module
 * loads, and the kind given to each paragraph picks its look. The same page serves the first
 * start, with a strong button and a hint, and later rereading, with a floating header and a quiet
 * button. It does not decide what follows; the callbacks passed in do.
 */
import { useRef } from 'react';
import { Pressable, ScrollView, StatusBar, Text, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import {
  AppHeader,
  accentWash,
  createThemedStyles,
  font,
  HEADER_CONTENT_INSET,
  Icon,
  radius,
  shadow,
  spacing,
  useAppTheme,
  useResponsiveLayout,
} from '@/components/ui';
import { AppImage } from '@/native/AppImage';
import { BlurTarget, type BlurTargetRef } from '@/native/blur';
import { resolveBundledCharacterFaceSource } from '@/pet/pictures';
import { paragraphKind, WELCOME_LETTER_BODY } from './WelcomeLetterText';
import { WELCOME_LETTER_PAGE_COLOR } from './welcomeLetterSeen';

/**
 * A blank line ends a paragraph, while single line breaks stay inside the text and show as line
 * breaks. The index has to be passed on because the first paragraph is recognised by its place
 * alone. The text later serves as the React key, so two identical paragraphs would clash.
 */
const PARAGRAPHS = WELCOME_LETTER_BODY.split('\n\n').map((text, index) => ({ text, kind: paragraphKind(text, index) }));

export type WelcomeLetterPageProps = {
  actionLabel: string;
  onAction(): void;
  /**
   * Has no effect without onBack, since a header needs somewhere to lead.
   */
  withHeader?: boolean;
  onBack?(): void;
  /**
   * 'quiet' swaps the filled button for a tinted one without a shadow; what the button does stays
   * the same.
   */
  actionTone?: 'primary' | 'quiet';
  /**
   * Tells a first reader that the button waits at the end of the letter, below what fits on the
   * screen.
   */
  showReadingHint?: boolean;
};

/** The letter from the first line to the button at its end. */
export function WelcomeLetterPage({
  actionLabel,
  onAction,
  withHeader = false,
  onBack,
  actionTone = 'primary',
  showReadingHint = false,
}: WelcomeLetterPageProps) {
  const { colors } = useAppTheme();
  const { gutter } = useResponsiveLayout();
  const quiet = actionTone === 'quiet';
  // One condition governs both the header and the extra space at the top of the letter, so they
  // come and go together. With withHeader set but no onBack, the result is undefined: no header is
  // drawn and the normal top padding stays.
  const header = withHeader && onBack;
  // Ties the header to the content it blurs: BlurTarget fills this ref and AppHeader receives it
  // as blurTarget.
  const letter: BlurTargetRef = useRef(null);
  // The header is a sibling drawn after BlurTarget, not a child of it, so it floats over the
  // letter and is not part of what it blurs. Its wrapper uses box-none, which lets touches beside
  // the header's own controls reach the letter beneath. Quotes and insights need a box around
  // their text for the icon, the tint or the side line; the remaining kinds are a single Text
  // whose style is looked up by the name of the kind.
  return (
    <SafeAreaView edges={['top', 'bottom']} style={styles.page}>
      <StatusBar barStyle="dark-content" translucent backgroundColor="transparent" />
      <View style={styles.page}>
        <BlurTarget ref={letter} style={styles.page}>
          <ScrollView
            showsVerticalScrollIndicator={false}
            contentContainerStyle={[styles.content, header && styles.belowHeader, { paddingHorizontal: gutter }]}
          >
            <View style={styles.column}>
              <Hero />
              {showReadingHint ? (
                <View style={styles.hint}>
                  <Text style={styles.hintText}>继续向下阅读，信末即可开始使用</Text>
                  <Icon name="chevron-down" size={14} color={colors.muted} />
                </View>
              ) : null}
              <View style={styles.paper}>
                <Letterhead />
                {PARAGRAPHS.map(({ text, kind }) =>
                  kind === 'quote' ? (
                    <View key={text} style={styles.quote}>
                      <Icon name="book-outline" size={18} color={colors.brandSoft} />
                      <Text selectable style={styles.quoteText}>
                        {text}
                      </Text>
                    </View>
                  ) : kind === 'insight' ? (
                    <View key={text} style={styles.insight}>
                      <Text selectable style={styles.insightText}>
                        {text}
                      </Text>
                    </View>
                  ) : (
                    <Text key={text} selectable style={styles[kind]}>
                      {text}
                    </Text>
                  ),
                )}
              </View>
              <Pressable
                accessibilityRole="button"
                accessibilityLabel={actionLabel}
                onPress={onAction}
                style={({ pressed }) => [styles.action, quiet && styles.quietAction, pressed && styles.pressed]}
              >
                <Text style={[styles.actionText, quiet && styles.quietActionText]}>{actionLabel}</Text>
              </Pressable>
            </View>
          </ScrollView>
        </BlurTarget>
        {header ? (
          <View pointerEvents="box-none" style={styles.header}>
            <AppHeader title="给你的一封信" onBack={onBack} blurTarget={letter} />
          </View>
        ) : null}
      </View>
    </SafeAreaView>
  );
}

/**
 * Spread onto purely ornamental views so that screen readers skip them together with their
 * children: aria-hidden covers the web, the other property Android. The const assertion keeps the
 * string as a literal type, which the View property demands.
 */
const decoration = { 'aria-hidden': true, importantForAccessibility: 'no-hide-descendants' } as const;

function Hero() {
  const { colors } = useAppTheme();
  // Only the text column is announced. The halos come first so that they lie behind the words, and
  // the limit on the title's font scaling keeps the large heading from crowding out the picture
  // when the system font is enlarged.
  return (
    <View style={styles.hero}>
      <View {...decoration} style={[styles.halo, styles.nearHalo]} />
      <View {...decoration} style={[styles.halo, styles.farHalo]} />
      <View style={styles.heroText}>
        <View style={styles.eyebrow}>
          <Icon name="mail-open-outline" size={16} color={colors.brand} />
          <Text style={styles.eyebrowText}>写给每一位同行者</Text>
        </View>
        <Text accessibilityRole="header" maxFontSizeMultiplier={1.15} style={styles.title}>
          给你的一封信
        </Text>
        <View {...decoration} style={styles.rule}>
          <View style={styles.longRule} />
          <View style={styles.shortRule} />
        </View>
        <Text style={styles.caption}>知识如澜，有涨有落</Text>
      </View>
      <View {...decoration} style={styles.pet}>
        <AppImage
          source={resolveBundledCharacterFaceSource('sprout', 'happy')}
          contentFit="contain"
          style={styles.petFace}
        />
      </View>
    </View>
  );
}

function Letterhead() {
  const { colors } = useAppTheme();
  // Hidden as a whole from screen readers, the name included, since the letter itself begins below
  // it.
  return (
    <View {...decoration} style={styles.letterhead}>
      <View style={styles.seal}>
        <Icon name="leaf" size={16} color={colors.onBrand} />
      </View>
      <View style={styles.letterheadLine} />
      <Text style={styles.mark}>澄屿</Text>
    </View>
  );
}

/** The letter to reread. */
export function WelcomeLetterReader({ onClose }: { onClose(): void }) {
  // The back control and the closing button both call onClose, so a quick press on each can call
  // it twice; the caller has to cope with that, as WelcomeLetterScreen does with its leaving flag.
  return (
    <WelcomeLetterPage
      withHeader
      onBack={onClose}
      actionLabel="读完了，返回关于澄屿"
      actionTone="quiet"
      onAction={onClose}
    />
  );
}

/**
 * The space below a normal paragraph. The opening adds 10 to it, which makes 36, to set the
 * greeting apart.
 */
const PARAGRAPH_GAP = 26;

/**
 * The names opening, body and signature must match the paragraph kinds, because the page looks
 * them up with styles[kind]. Several entries only work when listed after another: belowHeader
 * replaces the top padding of content, and quietAction cancels the shadow that action takes from
 * shadow.float. The mark has a right margin of -6 because letterSpacing also adds 6 after the last
 * character, which would push the name off the paper's right edge line. Round shapes use half
 * their size as radius, such as 62 for the 124-wide pet.
 */
const styles = createThemedStyles((colors) => ({
  page: { flex: 1, backgroundColor: WELCOME_LETTER_PAGE_COLOR },
  content: { paddingTop: spacing.md, paddingBottom: spacing.xxl },
  header: { position: 'absolute', top: 4, left: 0, right: 0 },
  belowHeader: { paddingTop: HEADER_CONTENT_INSET },
  column: { width: '100%', maxWidth: 680, alignSelf: 'center' },

  hero: { flexDirection: 'row', alignItems: 'center', paddingVertical: spacing.lg, paddingLeft: spacing.xs },
  heroText: { flex: 1 },
  halo: { position: 'absolute', borderRadius: radius.pill, backgroundColor: colors.white },
  nearHalo: { width: 190, height: 190, right: -34, top: -20, opacity: 0.34 },
  farHalo: { width: 96, height: 96, left: -30, bottom: -18, opacity: 0.28 },
  eyebrow: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  eyebrowText: { color: colors.brandDark, fontSize: font.small, lineHeight: 20, fontWeight: font.w_semibold },
  title: { marginTop: spacing.sm, color: colors.ink, fontSize: 29, lineHeight: 40, fontWeight: font.w_bold },
  rule: { flexDirection: 'row', gap: 5, marginTop: spacing.md },
  longRule: { width: 34, height: 3, borderRadius: 2, backgroundColor: colors.brand },
  shortRule: { width: 9, height: 3, borderRadius: 2, backgroundColor: colors.brandSoft },
  caption: { marginTop: spacing.md, color: colors.inkSoft, fontSize: font.body, lineHeight: 22 },
  pet: {
    width: 124,
    height: 124,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 62,
    backgroundColor: 'rgba(255,255,255,0.62)',
  },
  petFace: { width: 104, height: 104 },

  hint: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.xs,
    paddingBottom: spacing.md,
  },
  hintText: { color: colors.muted, fontSize: font.small, lineHeight: 20 },

  paper: {
    paddingHorizontal: spacing.xl,
    paddingTop: spacing.xl,
    paddingBottom: spacing.xxl,
    borderRadius: radius.xl,
    backgroundColor: colors.white,
    ...shadow.soft,
  },
  letterhead: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, marginBottom: spacing.xxl },
  seal: {
    width: 32,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 16,
    backgroundColor: colors.brand,
  },
  letterheadLine: { flex: 1, height: 1, backgroundColor: colors.line },
  mark: {
    color: colors.brandDark,
    fontSize: font.body,
    fontWeight: font.w_semibold,
    letterSpacing: 6,
    marginRight: -6,
  },

  opening: {
    marginBottom: PARAGRAPH_GAP + 10,
    color: colors.ink,
    fontSize: 20,
    lineHeight: 34,
    fontWeight: font.w_semibold,
  },
  body: { marginBottom: PARAGRAPH_GAP, color: colors.inkSoft, fontSize: 17, lineHeight: 30 },
  insight: {
    marginBottom: PARAGRAPH_GAP,
    paddingVertical: spacing.md,
    paddingLeft: spacing.lg,
    paddingRight: spacing.md,
    borderLeftWidth: 4,
    borderLeftColor: colors.brand,
    borderRadius: spacing.xs,
    backgroundColor: colors.brandTint,
  },
  insightText: { color: colors.brandDark, fontSize: 17, lineHeight: 30, fontWeight: font.w_semibold },
  quote: {
    marginBottom: PARAGRAPH_GAP,
    gap: spacing.sm,
    padding: spacing.lg,
    borderRadius: radius.lg,
    backgroundColor: colors.cardTint,
  },
  quoteText: { color: colors.inkSoft, fontSize: 16.5, lineHeight: 29, fontStyle: 'italic' },
  signature: {
    marginTop: spacing.sm,
    color: colors.brandDark,
    fontSize: font.h3,
    lineHeight: 28,
    fontWeight: font.w_semibold,
    textAlign: 'right',
  },

  action: {
    width: '100%',
    minHeight: 54,
    marginTop: spacing.xl,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: spacing.lg,
    borderRadius: radius.lg,
    backgroundColor: colors.brand,
    ...shadow.float,
  },
  actionText: { color: colors.onBrand, fontSize: 17, lineHeight: 24, fontWeight: font.w_semibold },
  quietAction: {
    minHeight: 50,
    backgroundColor: accentWash(colors),
    shadowOpacity: 0,
    elevation: 0,
  },
  quietActionText: { color: colors.brandDark, fontSize: font.h3 },
  pressed: { opacity: 0.88 },
}));
