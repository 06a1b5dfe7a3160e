/*
 * Draws one legal document as a scrolling column of cards beneath a floating glass header. The
 * document type selects the icon, the small heading and the colours, while the title, date,
 * summary and sections come from the document passed in. The same section list is walked twice,
 * first for the list of contents and then for the full text, and both number it by place so that
 * they agree. A contact card that does not depend on the document closes the page.
 */
import { type ReactNode, useRef } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { SocialFollowLinks } from '@/components/SocialFollowLinks';
import {
  type AppThemeColors,
  accentWash,
  colors,
  createThemedStyles,
  DockGlassPanel,
  font,
  Icon,
  type IconName,
  radius,
  spacing,
  useResponsiveLayout,
} from '@/components/ui';
import { ensureHexContrast } from '@/components/ui/themeColors';
import type { AppLegalDocument, LegalDocumentType } from '@/legal/format';
import { APP_OPERATOR, PUBLIC_LINKS } from '@/legal/publicLinks';
import { BlurTarget, type BlurTargetRef } from '@/native/blur';
import { links } from '@/native/links';

/**
 * What sets the document types apart visually. The two colours are stored as names of theme
 * colours, not as values, so they can be looked up in whichever theme is in use at render time.
 */
type Presentation = {
  icon: IconName;
  eyebrow: string;
  accent: keyof AppThemeColors;
  tint: keyof AppThemeColors;
};

/**
 * The Record type demands an entry for each document type, so the lookup in the page needs no
 * fallback and a new type fails to compile until it is given one.
 */
const PRESENTATIONS: Record<LegalDocumentType, Presentation> = {
  terms: { icon: 'document-text-outline', eyebrow: '使用规则', accent: 'brandDark', tint: 'brandTint' },
  privacy: { icon: 'lock-closed-outline', eyebrow: '个人信息保护', accent: 'info', tint: 'infoTint' },
  disclaimer: { icon: 'alert-circle-outline', eyebrow: '重要边界', accent: 'warning', tint: 'warningTint' },
  complaints: { icon: 'megaphone-outline', eyebrow: '反馈与权益', accent: 'violet', tint: 'violetTint' },
};

/**
 * Space between the top inset and the header. The header's position and the padding of the
 * scrolled content both use it, so the two move together.
 */
const HEADER_TOP = 4;
/**
 * Least height of the header, also counted into the content's top padding. With a top inset of 24
 * the header ends at 24 + 4 + 68 = 96, and the first card starts spacing.md below that.
 */
const HEADER_HEIGHT = 68;

/** The sections are counted by their place, whatever number their title carries. */
const withoutNumber = (title: string) => title.replace(/^[0-9]+\.\s*/u, '');

/**
 * The caller owns the choice of document and the closing; the page keeps no state of its own, so a
 * corrected document passed in simply replaces the text.
 */
type Props = { type: LegalDocumentType; document: AppLegalDocument; onClose(): void };

/**
 * One legal document over the whole screen. It lies outside the theme provider, so it takes its colours from the theme
 * in use directly: it is drawn anew each time it opens.
 */
export function LegalDocumentPage({ type, document, onClose }: Props) {
  const { icon, eyebrow, accent, tint } = PRESENTATIONS[type];
  const accentColor = colors[accent];
  const tintColor = colors[tint];
  // The accent is also used for text, which must stay readable on the tint behind it. Texts
  // therefore take accentText, while filled shapes such as the badge and the dots keep the plain
  // accent.
  const accentText = ensureHexContrast(accentColor, tintColor, colors.ink);
  const insets = useSafeAreaInsets();
  const { gutter } = useResponsiveLayout();
  // Connects the scrolled content with the header's glass panel, which blurs what passes beneath
  // it. The header is a sibling of BlurTarget, not a child, so it is not part of what it blurs.
  const scrolled: BlurTargetRef = useRef(null);
  // Section titles and paragraphs serve as React keys, so titles must differ within a document and
  // paragraphs within a section. The key keeps the full title, while the shown one loses a leading
  // number: "3. Scope" at index 0 appears as "Scope", marked 01 in the contents and 1 in the text.
  // At index 9 both show 10.
  const { title, updatedAt, summary, sections } = document;

  // The key on the ScrollView makes another document type start at the top, while a correction of
  // the same type keeps the reader's place. The box-none setting lets touches beside the header
  // through to the content, which matters on screens wider than the header's limit.
  return (
    <View style={styles.page}>
      <BlurTarget ref={scrolled} style={styles.page}>
        <ScrollView
          key={type}
          contentContainerStyle={{
            paddingTop: insets.top + HEADER_TOP + HEADER_HEIGHT + spacing.md,
            paddingBottom: insets.bottom + spacing.xxl,
            paddingHorizontal: gutter,
          }}
        >
          <View style={styles.column}>
            <View style={[styles.card, { backgroundColor: tintColor }]}>
              <View style={styles.lead}>
                <View style={[styles.badge, { backgroundColor: accentColor }]}>
                  <Icon name={icon} size={20} color={colors.white} />
                </View>
                <View style={styles.grow}>
                  <Text style={[styles.leadTitle, { color: accentText }]}>先看这段</Text>
                  <Text style={styles.date}>{`更新于 ${updatedAt} · 共 ${sections.length} 节`}</Text>
                </View>
              </View>
              <Text selectable style={styles.summary}>
                {summary}
              </Text>
            </View>

            <Card title="阅读导航">
              <View style={styles.contents}>
                {sections.map((section, index) => (
                  <View key={section.title} style={styles.entry}>
                    <Text style={[styles.entryNumber, { color: accentText }]}>
                      {String(index + 1).padStart(2, '0')}
                    </Text>
                    <Text numberOfLines={2} style={styles.entryTitle}>
                      {withoutNumber(section.title)}
                    </Text>
                  </View>
                ))}
              </View>
            </Card>

            {sections.map((section, index) => (
              <Card
                key={section.title}
                title={withoutNumber(section.title)}
                mark={
                  <View style={[styles.number, { backgroundColor: tintColor }]}>
                    <Text style={[styles.numberText, { color: accentText }]}>{index + 1}</Text>
                  </View>
                }
              >
                {section.paragraphs.map((paragraph, place) => (
                  <View key={paragraph} style={[styles.paragraph, place > 0 && styles.nextParagraph]}>
                    <View style={[styles.dot, { backgroundColor: accentColor }]} />
                    <Text selectable style={styles.paragraphText}>
                      {paragraph}
                    </Text>
                  </View>
                ))}
              </Card>
            ))}

            <ContactCard />
          </View>
        </ScrollView>
      </BlurTarget>

      <View pointerEvents="box-none" style={[styles.headerPlace, { top: insets.top + HEADER_TOP }]}>
        <DockGlassPanel radius={28} blurTarget={scrolled} liquidRefraction={false} style={styles.header}>
          <View style={[styles.headerIcon, { backgroundColor: tintColor }]}>
            <Icon name={icon} size={22} color={accentColor} />
          </View>
          <View style={styles.grow}>
            <Text numberOfLines={1} style={styles.eyebrow}>
              {eyebrow}
            </Text>
            <Text accessibilityRole="header" numberOfLines={1} style={styles.title}>
              {title}
            </Text>
          </View>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="关闭法律文档"
            hitSlop={8}
            onPress={onClose}
            style={({ pressed }) => [styles.close, pressed && styles.pressed]}
          >
            <Icon name="close" size={22} color={colors.inkSoft} />
          </Pressable>
        </DockGlassPanel>
      </View>
    </View>
  );
}

/**
 * Frame shared by the contents, the sections and the contact card. The title is announced as a
 * heading, so a screen reader can move from section to section. The summary card is built
 * separately because it has a tinted ground and a different head.
 */
function Card({ title, mark, children }: { title: string; mark?: ReactNode; children: ReactNode }) {
  return (
    <View style={[styles.card, styles.surface]}>
      <View style={styles.cardHead}>
        {mark}
        <Text accessibilityRole="header" style={styles.cardTitle}>
          {title}
        </Text>
      </View>
      {children}
    </View>
  );
}

/**
 * Takes its address and operator from the app's constants rather than from the document, so it
 * reads the same under each document type.
 */
function ContactCard() {
  // A link that fails to open is ignored, so the press then has no visible effect. The spoken
  // label contains the full address because the visible text says only that mail will be sent.
  return (
    <Card
      title="有疑问，直接联系我们"
      mark={<Icon name="chatbubbles-outline" size={22} color={colors.brand} style={styles.contactIcon} />}
    >
      <Text style={styles.contactHint}>以下入口均可点击，不要发送密码或验证码</Text>
      <Pressable
        accessibilityRole="link"
        accessibilityLabel={`发送邮件至 ${PUBLIC_LINKS.contactEmail}`}
        onPress={() => void links.open(PUBLIC_LINKS.contactEmailUrl).catch(() => {})}
        style={({ pressed }) => [styles.mail, pressed && styles.pressed]}
      >
        <Icon name="mail-outline" size={18} color={colors.brandDark} />
        <Text style={styles.mailText}>发邮件</Text>
      </Pressable>
      <SocialFollowLinks />
      <Text style={styles.operator}>{`个人信息处理者与运营者：${APP_OPERATOR}`}</Text>
    </Card>
  );
}

/**
 * The colors parameter hides the imported object of the same name, so these styles follow the
 * theme handed to the factory. Some sizes depend on each other: the dot's top margin of 10 centres
 * its 5 points in a line of 26, since (26 - 5) / 2 = 10.5. Each contents entry takes half the
 * width and keeps its distance by padding on the right; a column gap would push two halves past
 * the full width and wrap the second one.
 */
const styles = createThemedStyles((colors) => ({
  page: { flex: 1, backgroundColor: colors.bg },
  column: { width: '100%', maxWidth: 720, alignSelf: 'center', gap: spacing.md },
  grow: { flex: 1 },
  pressed: { opacity: 0.6 },

  headerPlace: { position: 'absolute', left: spacing.md, right: spacing.md },
  header: {
    width: '100%',
    maxWidth: 744,
    minHeight: HEADER_HEIGHT,
    alignSelf: 'center',
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    paddingHorizontal: spacing.md,
  },
  headerIcon: { width: 42, height: 42, alignItems: 'center', justifyContent: 'center', borderRadius: radius.md },
  eyebrow: { color: colors.muted, fontSize: font.tiny, lineHeight: 16, fontWeight: font.w_semibold },
  title: { color: colors.ink, fontSize: font.h2, lineHeight: 25, fontWeight: font.w_bold },
  close: {
    width: 42,
    height: 42,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 21,
    backgroundColor: colors.hairline,
  },

  card: { padding: spacing.lg, borderRadius: radius.xl },
  surface: { backgroundColor: colors.surface },
  lead: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  badge: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center', borderRadius: 20 },
  leadTitle: { fontSize: font.h3, lineHeight: 23, fontWeight: font.w_bold },
  date: { color: colors.inkSoft, fontSize: font.small, lineHeight: 19 },
  summary: { marginTop: spacing.md, color: colors.ink, fontSize: 15, lineHeight: 25 },

  cardHead: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm + 2 },
  cardTitle: { flex: 1, color: colors.ink, fontSize: font.h3, lineHeight: 24, fontWeight: font.w_bold },
  contents: { flexDirection: 'row', flexWrap: 'wrap', rowGap: spacing.md, marginTop: spacing.md },
  entry: { width: '50%', flexDirection: 'row', gap: spacing.sm, paddingRight: spacing.sm },
  entryNumber: { fontSize: font.small, lineHeight: 20, fontWeight: font.w_bold, fontVariant: ['tabular-nums'] },
  entryTitle: { flex: 1, color: colors.inkSoft, fontSize: font.small, lineHeight: 20 },

  number: { minWidth: 28, height: 28, alignItems: 'center', justifyContent: 'center', borderRadius: radius.sm },
  numberText: { fontSize: font.body, fontWeight: font.w_bold },
  paragraph: { flexDirection: 'row', gap: spacing.md, paddingTop: spacing.md },
  nextParagraph: { marginTop: spacing.md, borderTopWidth: 1, borderTopColor: colors.hairline },
  dot: { width: 5, height: 5, marginTop: 10, borderRadius: 3 },
  paragraphText: { flex: 1, color: colors.inkSoft, fontSize: 15, lineHeight: 26 },

  contactIcon: { marginLeft: 2 },
  contactHint: { marginTop: spacing.xs, color: colors.muted, fontSize: font.small, lineHeight: 20 },
  mail: {
    minHeight: 48,
    marginVertical: spacing.md,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.sm,
    borderRadius: radius.md,
    backgroundColor: accentWash(colors),
  },
  mailText: { color: colors.brandDark, fontSize: font.body, fontWeight: font.w_semibold },
  operator: { marginTop: spacing.sm, color: colors.muted, fontSize: font.small, lineHeight: 20, textAlign: 'center' },
}));
