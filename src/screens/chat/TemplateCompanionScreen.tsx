/*
 * Shows a talk with the pet in which the user taps ready-made actions instead of typing. A tap in
 * QuickTalk goes to respond of useQuickTalk, which adds the user's line, asks the server and adds
 * the reply, with links to pages that suit the action. The awaited action's id travels from the
 * hook to the waiting bubble and to the buttons, which stay disabled until the request has ended.
 * Lines and reply counts live in component state only, so they are gone when the screen unmounts.
 */
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { ActivityIndicator, Pressable, ScrollView, Text, View } from 'react-native';
import { api } from '@/api';
import { type MipoChatAvatar, resolveMipoChatAvatar } from '@/chat/mipoChatAvatar';
import { MipoPicture } from '@/components/chat/MipoPicture';
import { PetBubble } from '@/components/chat/PetBubble';
import {
  accentWash,
  createThemedStyles,
  font,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  Icon,
  iconSize,
  radius,
  spacing,
  Tabs,
  useAppDialog,
  useAppTheme,
  userFacingErrorMessage,
} from '@/components/ui';
import { useServerData } from '@/components/useServerData';
import { type CompanionAction, DEFAULT_COMPANION_ACTION_GROUPS } from '@/contracts/companionActions';
import { openDestination } from '@/navigation/pendingNavigation';
import { useAuth } from '@/session/authContext';
import { type CompanionShortcut, companionActionMeta, companionShortcutMeta, shortcutsFor } from './companionTopics';

/**
 * Shortcuts are kept as keys; their label, icon and destination are looked up when the line is
 * drawn.
 */
type CompanionMessage = { id: string; role: 'user' | 'assistant'; text: string; shortcuts?: CompanionShortcut[] };

const WELCOME: CompanionMessage = {
  id: 'welcome',
  role: 'assistant',
  text: '我在这里。你可以推进学习、聊聊今天的状态，或者把一个日常小决定交给我。只要点按钮就好，不需要组织问题。',
};

/** Talking with the pet by taps. It lasts as long as the page. */
export function TemplateCompanionScreen() {
  // The account as key makes React mount a fresh QuickTalk when another account signs in, so
  // lines, reply counts and the chosen tab of one account don't carry over to the next.
  return <QuickTalk key={useAuth().accountId} />;
}

/**
 * Holds the talk and runs one request at a time. Failures go to showFailure and not into the
 * lines, so the list holds only the welcome, what was tapped and real replies.
 */
function useQuickTalk(token: string | null, showFailure: (message: string) => void) {
  const [lines, setLines] = useState([WELCOME]);
  const [awaited, setAwaited] = useState<string | null>(null);
  // A ref beside the awaited state, because state changes only with the next render: a second tap
  // before that would still see the old value and send another request.
  const isAsking = useRef(false);
  /** How often each action was answered: the next tap asks for another reply. */
  const answered = useRef(new Map<string, number>());

  async function respond({ id: action, label }: CompanionAction) {
    if (!token || isAsking.current) return;
    isAsking.current = true;
    setAwaited(action);
    // Lines are only ever appended, so the length at that moment makes a unique id: with the
    // welcome in place, the first tap gives user-1 and its reply assistant-2. The updater form
    // matters, since the reply is added long after this closure was made.
    const add = (role: CompanionMessage['role'], text: string, shortcuts?: CompanionShortcut[]) =>
      setLines((held) => [...held, { id: `${role}-${held.length}`, role, text, shortcuts }]);
    // The user's line appears before the request starts and stays even if that fails.
    add('user', label);
    // Counts from 0 for each action: the first tap sends 0, and the next one after a reply sends
    // 1.
    const variant = answered.current.get(action) ?? 0;
    try {
      const { reply } = await api.respondToCompanion(token, action, variant);
      // Raised only after a reply has come, so a tap that failed is repeated with the same
      // variant.
      answered.current.set(action, variant + 1);
      add('assistant', reply, shortcutsFor(action));
    } catch (error) {
      showFailure(userFacingErrorMessage(error, '暂时没能整理这次回应，请稍后再试。'));
    } finally {
      // Runs after success and failure alike; without it one failed request would leave the
      // buttons disabled for good.
      isAsking.current = false;
      setAwaited(null);
    }
  }
  return { lines, awaited, respond };
}

/**
 * Joins the hook's talk with the pet's picture and the action groups. Neither of the two has to be
 * loaded for the screen to work: the talk is drawn with what is known so far.
 */
function QuickTalk() {
  useAppTheme();
  const { token } = useAuth();
  const { goBack } = useNavigation();
  const { showNotice, dialog } = useAppDialog();
  const { data: pet } = useServerData({ ask: api.getPet, failed: '' });
  const { data: topics } = useServerData({ ask: api.getCompanionActions, failed: '' });
  const talk = useQuickTalk(token, (message) => showNotice({ title: '珀珀', tone: 'danger', message }));
  const [groupId, setGroupId] = useState('study');
  const scroller = useRef<ScrollView>(null);

  // The defaults serve until the topics have loaded and also when the server sends an empty list.
  // The length is checked because the next line falls back to the first group, which an empty list
  // doesn't have.
  const groups = topics?.groups?.length ? topics.groups : DEFAULT_COMPANION_ACTION_GROUPS;
  // The chosen id can be absent from the server's groups, for example when they replace the
  // defaults or have no group called study. Then the first group is shown, and the tabs mark it,
  // as they take group.id and not groupId.
  const group = groups.find(({ id }) => id === groupId) ?? groups[0];
  const avatar = resolveMipoChatAvatar(pet?.mipoAvatarUrl, pet?.equippedSkinId);
  // Scrolling hangs on the content's size and not on the number of lines, so the waiting bubble
  // and long replies are brought into view as well, once they have been laid out.
  return (
    <GlassHeaderScreen title="快捷互动" onBack={goBack}>
      <ScrollView
        ref={scroller}
        onContentSizeChange={() => scroller.current?.scrollToEnd({ animated: true })}
        showsVerticalScrollIndicator={false}
        style={styles.talk}
        contentContainerStyle={styles.lines}
      >
        {talk.lines.map((line) => (
          <Line key={line.id} line={line} avatar={avatar} />
        ))}
        {talk.awaited ? <Waiting avatar={avatar} /> : null}
      </ScrollView>
      <View style={styles.panel}>
        <View style={styles.inner}>
          <Text accessibilityRole="header" style={styles.title}>
            想让珀珀做什么？
          </Text>
          <Tabs
            choices={groups.map(({ id, label }) => ({ value: id, label }))}
            chosen={group.id}
            onChoose={setGroupId}
          />
          <Text style={styles.quiet}>{group.description}</Text>
          <View style={styles.actions}>
            {group.actions.map((action) => (
              <ActionButton
                key={action.id}
                action={action}
                awaited={talk.awaited}
                disabled={!token || talk.awaited !== null}
                onPress={() => void talk.respond(action)}
              />
            ))}
          </View>
        </View>
      </View>
      {dialog}
    </GlassHeaderScreen>
  );
}

/**
 * The radius is half the size, which makes a circle; change both together.
 */
const Face = ({ avatar }: { avatar: MipoChatAvatar }) => {
  const { colors } = useAppTheme();
  return <MipoPicture avatar={avatar} size={30} radius={15} ground={colors.bg} />;
};

/**
 * Draws the user's words as a plain bubble without a face, and the pet's with its picture and any
 * shortcuts. The welcome and the user's lines carry no shortcuts, hence the empty default.
 */
function Line({ line: { role, text, shortcuts = [] }, avatar }: { line: CompanionMessage; avatar: MipoChatAvatar }) {
  const { colors } = useAppTheme();
  if (role === 'user') {
    return (
      <View style={styles.mine}>
        <Text style={styles.myText}>{text}</Text>
      </View>
    );
  }
  return (
    <View style={styles.line}>
      <Face avatar={avatar} />
      <PetBubble style={styles.bubble}>
        <Text style={styles.text}>{text}</Text>
        {shortcuts.map((shortcut) => {
          const { label, icon, destination } = companionShortcutMeta(shortcut);
          return (
            <Pressable
              key={shortcut}
              accessibilityRole="button"
              onPress={() => openDestination(destination)}
              style={({ pressed }) => [styles.shortcut, pressed && styles.pressed]}
            >
              <Icon name={icon} size={iconSize.sm} color={colors.brandDark} />
              <Text style={styles.shortcutText}>{label}</Text>
              <Icon name="chevron-forward" size={iconSize.xs} color={colors.brandDark} />
            </Pressable>
          );
        })}
      </PetBubble>
    </View>
  );
}

/**
 * Stands below the last line while a reply is awaited. It isn't one of the lines, so it needs no
 * removal when the reply comes.
 */
function Waiting({ avatar }: { avatar: MipoChatAvatar }) {
  const { colors } = useAppTheme();
  return (
    <View style={styles.line}>
      <Face avatar={avatar} />
      <PetBubble style={styles.waiting}>
        <ActivityIndicator size="small" color={colors.brand} />
        <Text style={styles.quiet}>正在整理这次回应…</Text>
      </PetBubble>
    </View>
  );
}

type ActionButtonProps = { action: CompanionAction; awaited: string | null; disabled: boolean; onPress(): void };

/**
 * One action of the chosen group. While a reply is awaited, the tapped button shows a spinner and
 * the others are dimmed, though all of them are disabled.
 */
function ActionButton({ action: { id, label }, awaited, disabled, onPress }: ActionButtonProps) {
  const { colors } = useAppTheme();
  // Undefined for an action that the table doesn't know; the button then shows its label alone,
  // without icon or hint.
  const meta = companionActionMeta(id);
  const isAwaited = awaited === id;
  // The spinner takes the place of the icon, and appears even for an action without one. The
  // pressed look is left out while something is awaited, so that it doesn't add to the dimming.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityHint={meta?.hint}
      accessibilityState={{ disabled, busy: isAwaited }}
      aria-busy={isAwaited}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.action,
        awaited !== null && !isAwaited && styles.dimmed,
        pressed && awaited === null && styles.pressed,
      ]}
    >
      {isAwaited || meta ? (
        <View style={styles.icon}>
          {isAwaited ? (
            <ActivityIndicator size="small" color={colors.brand} />
          ) : meta ? (
            <Icon name={meta.icon} size={iconSize.md} color={colors.brandDark} />
          ) : null}
        </View>
      ) : null}
      <View style={styles.words}>
        <Text style={styles.actionText}>{label}</Text>
        {meta ? (
          <Text numberOfLines={1} style={styles.hint}>
            {meta.hint}
          </Text>
        ) : null}
      </View>
    </Pressable>
  );
}

/**
 * Shared by the lines and the panel's content, so that both keep the same edges on a wide screen.
 */
const WIDEST = 640;

/**
 * The header's inset is added to the talk's maximum height because the lines start with the same
 * inset as padding, which leaves up to 280 for the talk below it. Two actions of 48.6% fill a row
 * and leave 2.8% between them; a width above 50% would put each on a row of its own.
 */
const styles = createThemedStyles((colors) => ({
  talk: { flexGrow: 0, flexShrink: 1, maxHeight: 280 + HEADER_CONTENT_INSET },
  lines: {
    width: '100%',
    maxWidth: WIDEST,
    alignSelf: 'center',
    gap: spacing.md,
    paddingTop: HEADER_CONTENT_INSET,
    paddingHorizontal: spacing.lg,
    paddingBottom: spacing.md,
  },
  line: { flexDirection: 'row', alignItems: 'flex-start', gap: spacing.sm, maxWidth: '88%' },
  bubble: { flexShrink: 1, gap: spacing.sm },
  waiting: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  text: { fontSize: font.body, lineHeight: 22, color: colors.ink },
  mine: {
    alignSelf: 'flex-end',
    maxWidth: '82%',
    paddingHorizontal: 14,
    paddingVertical: 9,
    borderRadius: radius.lg,
    backgroundColor: colors.brand,
  },
  myText: { fontSize: font.body, lineHeight: 22, color: colors.onBrand },
  shortcut: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    gap: spacing.xs,
    minHeight: 40,
    paddingHorizontal: spacing.md,
    borderRadius: radius.md,
    backgroundColor: accentWash(colors),
  },
  shortcutText: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.brandDark },

  panel: {
    flexGrow: 1,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.lg,
    borderTopLeftRadius: radius.xl,
    borderTopRightRadius: radius.xl,
    backgroundColor: colors.surface,
  },
  inner: { width: '100%', maxWidth: WIDEST, alignSelf: 'center', gap: spacing.md },
  title: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  quiet: { fontSize: font.small, lineHeight: 19, color: colors.muted },
  actions: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: spacing.sm },
  action: {
    width: '48.6%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: 60,
    padding: spacing.sm,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.md,
    backgroundColor: colors.cardTint,
  },
  dimmed: { opacity: 0.55 },
  pressed: { opacity: 0.75 },
  icon: {
    width: 34,
    height: 34,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
    backgroundColor: colors.brandTint,
  },
  words: { flex: 1 },
  actionText: { fontSize: font.small, lineHeight: 19, fontWeight: font.w_semibold, color: colors.ink },
  hint: { fontSize: font.tiny, lineHeight: 16, color: colors.muted },
}));
