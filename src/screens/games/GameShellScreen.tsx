/*
 * Hosts the game named by the route and takes it from loading, through play and settling, to its
 * result or an error. useGameShell owns the current phase and the moves between phases; Phase maps
 * it to a page and wires the buttons to the actions. A finished round goes to settle with its
 * session id, and the settlement is then shown from the result phase. Where the pet has to be
 * cared for first, a dialog or a button leads to its tab.
 */
import { useNavigation, useRoute } from '@react-navigation/native';
import type { ComponentType } from 'react';
import { Text, View } from 'react-native';
import {
  Button,
  createThemedStyles,
  DisclosureNote,
  font,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  Screen,
  spacing,
  useAppDialog,
  useAppTheme,
} from '@/components/ui';
import type { GameId, GameSession } from '@/contracts/games';
import { type CareRecoveryTarget, recoveryDialog } from '@/pet/careRecovery';
import { CatchGame } from './CatchGame';
import { FlashcardGame } from './FlashcardGame';
import { GameMessage, GameWaiting } from './GameParts';
import { GameResult } from './GameResult';
import { JudgeGame } from './JudgeGame';
import { PharmacyGame } from './PharmacyGame';
import { type GameMode, type GameShellPhase, useGameShell } from './useGameShell';
import type { GameProps } from './useQuestionRound';
import { WhackGame } from './WhackGame';

/**
 * With satisfies, a GameId that has no component here fails to compile, while each entry keeps its
 * own component type.
 */
const GAME_COMPONENTS = {
  catch: CatchGame,
  flashcard: FlashcardGame,
  judge: JudgeGame,
  whack: WhackGame,
  pharmacy: PharmacyGame,
} satisfies Record<GameId, unknown>;

/**
 * Route params can hold anything or be missing, hence unknown: a gameName that is not a string
 * gives way to a general title, and gameId is handed to useGameShell as unknown.
 */
type GameShellParams = { gameId?: unknown; gameName?: unknown };

/** Plays one game, round after round. */
export function GameShellScreen() {
  useAppTheme();
  const navigation = useNavigation();
  const { gameId, gameName } = (useRoute().params ?? {}) as GameShellParams;
  const title = typeof gameName === 'string' ? gameName : '趣味练习';
  const dialog = useAppDialog();
  // Shared by the dialog and the error page's button, so both lead to the same place.
  const care = (target: CareRecoveryTarget) =>
    navigation.navigate('Tabs', {
      screen: '宠物',
      // A new id each time, so that the same step can be asked for again.
      params: { careRecoveryTarget: target, careRecoveryRequestId: `game-${Date.now()}` },
    });
  // The callback gets a recovery from the hook and offers it in a dialog. That dialog shows only
  // because dialog.dialog is rendered beside the Screen below.
  const { phase, begin, start, settle } = useGameShell(gameId, (recovery) =>
    dialog.showDialog(recoveryDialog('先照顾一下珀珀', recovery, care)),
  );

  // The cast is needed because TypeScript cannot tie the component found by id to the content type
  // of the session. It relies on the content belonging to that gameId, and on the playing phase
  // being reached only with an id from the table, since other phases never render the game.
  return (
    <GlassHeaderScreen title={title} onBack={navigation.goBack}>
      <Screen contentStyle={styles.page}>
        <Phase
          phase={phase}
          title={title}
          game={GAME_COMPONENTS[gameId as GameId] as ComponentType<GameProps<GameSession['content']>>}
          actions={{ begin, start, settle, care, close: navigation.goBack }}
        />
      </Screen>
      {dialog.dialog}
    </GlassHeaderScreen>
  );
}

type PhaseProps = {
  phase: GameShellPhase;
  title: string;
  game: ComponentType<GameProps<GameSession['content']>>;
  /**
   * Taken from the hook's return type, so a changed signature there shows up here at compile time.
   */
  actions: Pick<ReturnType<typeof useGameShell>, 'begin' | 'start' | 'settle'> & {
    care(target: CareRecoveryTarget): void;
    close(): void;
  };
};

function Phase({ phase, title, game: Game, actions: { begin, start, settle, care, close } }: PhaseProps) {
  useAppTheme();
  const note = <DisclosureNote align="center">题目与解析含 AI 辅助内容</DisclosureNote>;
  switch (phase.name) {
    case 'loading':
      return <GameWaiting text="准备中…" />;
    case 'settling':
      return <GameWaiting text="结算中…" />;
    case 'chooseMode':
      return <ModeChoice onChoose={start} />;
    case 'playing': {
      // The session id as key remounts the game for each new session. Without it a second round
      // would keep old state, such as the shuffled deck of FlashcardGame. The same id goes back
      // with the result, so the settlement is for the session that was played.
      const { sessionId, content } = phase.session;
      return (
        <>
          <Game key={sessionId} content={content} onFinish={(result) => void settle(sessionId, result)} />
          {note}
        </>
      );
    }
    case 'result':
      return (
        <>
          <GameResult gameName={title} settlement={phase.settlement} onAgain={begin} onExit={close} />
          {note}
        </>
      );
    case 'notenough':
      return (
        <GameMessage face="📖" text="错题还不多，先去刷几道题吧。">
          <Button label="返回" onPress={close} />
        </GameMessage>
      );
    case 'error': {
      // A recovery replaces the retry button, so the page offers one way forward at a time.
      // Without a recovery, the phase's own retry is used if it has one, and otherwise begin
      // starts over.
      const { message, recovery, retry } = phase;
      return (
        <GameMessage face="😿" text={message}>
          <View style={styles.actions}>
            <Button label="返回" variant="ghost" onPress={close} />
            {recovery ? (
              <Button label={recovery.label} onPress={() => care(recovery.target)} />
            ) : (
              <Button label="再试一次" onPress={retry ?? begin} />
            )}
          </View>
        </GameMessage>
      );
    }
  }
}

function ModeChoice({ onChoose }: { onChoose(mode: GameMode): void }) {
  useAppTheme();
  // A plain function called while rendering, not a component, so it must not use hooks. Its key is
  // what reaches start through onChoose.
  const mode = (key: GameMode, label: string, text: string, main: boolean) => (
    <View style={styles.mode}>
      <Button full size="lg" label={label} variant={main ? 'primary' : 'secondary'} onPress={() => onChoose(key)} />
      <Text style={styles.modeText}>{text}</Text>
    </View>
  );
  return (
    <GameMessage face="🎮" text="选一个模式开始～">
      {mode('normal', '😌 放松模式', '纯接金币，放松心情', true)}
      {mode('learn', '📚 学习模式（快问快答）', '接金币时穿插判断题，答对进入学习状态、奖励更高', false)}
    </GameMessage>
  );
}

/**
 * GameMessage centres its children, so a mode block has to stretch itself or its full-width button
 * would have only the block's own width to fill.
 */
const styles = createThemedStyles((colors) => ({
  page: { gap: spacing.lg, paddingTop: HEADER_CONTENT_INSET },
  actions: { flexDirection: 'row', gap: spacing.md },
  mode: { alignSelf: 'stretch', gap: 6 },
  modeText: { fontSize: font.small, textAlign: 'center', color: colors.muted },
}));
