/*
 * Shows what the app is and where it can be reached: icon and version, a letter to read again,
 * contact channels, filing numbers and legal texts. What the rows show comes from constants, and a
 * tap hands on to a helper: `open` for web and mail addresses, openSocialProfile for social
 * channels and openAppLegalDocument for legal texts. The screen keeps a single state, whether the
 * letter lies over the page. The letter's row sets it, and the layer and the reader clear it
 * through one shared function.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { openSocialProfile, socialChannelIcon } from '@/components/SocialFollowLinks';
import {
  createThemedStyles,
  font,
  type IconName,
  ModalLayer,
  NavRow,
  RowGroup,
  radius,
  SectionHeader,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { openAppLegalDocument } from '@/legal/documents';
import type { LegalDocumentType } from '@/legal/format';
import { PUBLIC_LINKS, PUBLIC_SOCIAL_LINKS } from '@/legal/publicLinks';
import { AppImage } from '@/native/AppImage';
import { device } from '@/native/device';
import { links } from '@/native/links';
import { DEFAULT_PET_ICON } from '@/pet/pictures';
import { WelcomeLetterReader } from '../account/WelcomeLetter';
import { PageNote } from './PageNote';
import { SettingsPage } from './SettingsPage';

/**
 * The order here is the order on the page. `type` serves as the key and is what
 * openAppLegalDocument gets; everything else in an entry is spread into NavRow, so a field added
 * here becomes a prop of the row. `last` is worked out from the index (3 of 4 entries now), so a
 * document can be appended without touching the page.
 */
const LEGAL_DOCUMENTS: readonly { type: LegalDocumentType; icon: IconName; title: string; subtitle: string }[] = [
  { type: 'terms', icon: 'document-text-outline', title: '用户协议', subtitle: '账号、功能边界与使用规则' },
  { type: 'privacy', icon: 'lock-closed-outline', title: '隐私政策', subtitle: '收集什么、为什么用、怎样保护' },
  { type: 'disclaimer', icon: 'alert-circle-outline', title: '使用提示', subtitle: '学习、医疗与高风险场景提示' },
  { type: 'complaints', icon: 'megaphone-outline', title: '投诉举报须知', subtitle: '受理范围、渠道与处理时限' },
];

/**
 * `website` is opened whole but shown short: the pattern in its row takes off the scheme and
 * everything from the first slash after it, so a host followed by /a/b is shown as the host alone.
 * Both cuts come from one replace, which needs the g flag; without it only the scheme would go.
 */
const { website, contactEmail, contactEmailUrl, filing } = PUBLIC_LINKS;
/**
 * Follows the filing number after a line break in both filing rows, which open the same lookup
 * address.
 */
const FILING_HINT = '点击前往工信部备案系统查询';

/** Where nothing opens it, the page stays as it is. */
const open = (url: string) => void links.open(url).catch(() => undefined);

/**
 * The social rows come from a list and the fixed rows follow it, so `last` is set by hand on the
 * website filing. A row added below that one has to take `last` over.
 */
export function AboutScreen() {
  const [letterOpen, setLetterOpen] = useState(false);
  // Shared by the layer's own close request and the reader's close control, so both ways out leave
  // the same state.
  const closeLetter = () => setLetterOpen(false);
  return (
    <SettingsPage title="关于 澄屿">
      <Identity />
      <RowGroup>
        <NavRow
          last
          icon="mail-open-outline"
          title="给你的一封信"
          subtitle="重读澄屿写给每一位同行者的话"
          onPress={() => setLetterOpen(true)}
        />
      </RowGroup>
      <View>
        <SectionHeader title="联系澄屿" subtitle="点击即可打开对应渠道" />
        <RowGroup>
          {PUBLIC_SOCIAL_LINKS.map((link) => (
            <NavRow
              key={link.id}
              external
              icon={socialChannelIcon(link.id)}
              title={`${link.platform} · ${link.name}`}
              subtitle="日常分享、粉丝答疑与功能反馈"
              onPress={() => void openSocialProfile(link)}
            />
          ))}
          <NavRow
            external
            icon="mail-outline"
            title={contactEmail}
            subtitle="问题反馈、隐私权利与投诉举报"
            onPress={() => open(contactEmailUrl)}
          />
          <NavRow
            external
            icon="globe-outline"
            title={`官网 · ${website.replace(/^https?:\/\/|\/.*$/gu, '')}`}
            onPress={() => open(website)}
          />
          <NavRow
            external
            icon="phone-portrait-outline"
            title="APP 备案"
            subtitle={`${filing.appIcp}\n${FILING_HINT}`}
            onPress={() => open(filing.lookup)}
          />
          <NavRow
            external
            last
            icon="shield-checkmark-outline"
            title="官网 ICP 备案"
            subtitle={`${filing.websiteIcp}\n${FILING_HINT}`}
            onPress={() => open(filing.lookup)}
          />
        </RowGroup>
      </View>
      <View>
        <SectionHeader title="法律与隐私" subtitle="注册前、使用中均可随时查看" />
        <RowGroup>
          {LEGAL_DOCUMENTS.map(({ type, ...row }, at) => (
            <NavRow
              key={type}
              {...row}
              last={at === LEGAL_DOCUMENTS.length - 1}
              onPress={() => openAppLegalDocument(type)}
            />
          ))}
        </RowGroup>
      </View>
      <PageNote text="当前为邀请内测版本。学习内容请结合教材和考试大纲核对；澄屿不提供诊断、处方或个体用药建议。" />
      <ModalLayer
        visible={letterOpen}
        onRequestClose={closeLetter}
        animation="slide"
        scrim={false}
        label="给你的一封信"
      >
        <WelcomeLetterReader onClose={closeLetter} />
      </ModalLayer>
    </SettingsPage>
  );
}

function Identity() {
  // The result is not used here. In the settings components, those that read `styles` are the ones
  // that make this call, so keep the two together when markup is moved.
  useAppTheme();
  return (
    <View style={styles.identity}>
      <AppImage source={DEFAULT_PET_ICON} accessibilityLabel="澄屿应用图标" style={styles.icon} />
      <View style={styles.version}>
        <Text style={styles.versionText}>{`澄屿 · 内测版 v${device.appVersion}`}</Text>
      </View>
      <Text style={styles.line}>一个陪你备考、帮你看见学习进度与薄弱点的考试学习搭子。</Text>
    </View>
  );
}

/**
 * The icon is a circle because its radius of 36 is half its side of 72; change the three numbers
 * together.
 */
const styles = createThemedStyles((colors) => ({
  identity: { alignItems: 'center', gap: spacing.md, paddingVertical: spacing.md },
  icon: { width: 72, height: 72, borderRadius: 36 },
  version: {
    paddingHorizontal: spacing.md,
    paddingVertical: 6,
    borderRadius: radius.pill,
    backgroundColor: colors.brandTint,
  },
  versionText: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.brandDark },
  line: { maxWidth: 300, fontSize: font.body, lineHeight: 22, textAlign: 'center', color: colors.inkSoft },
}));
