/*
 * Runs a round of pair matching, where each pair becomes two tiles and two tiles with the same
 * pairId stay open. A tap writes to a mutable board held in a ref, asks for a redraw and, on the
 * second open tile, starts a timer. The timer calls settle, which records or drops the two tiles.
 * Once the matched pairs are as many as the pairs given, settle reports the score through
 * onFinish.
 */
import { useEffect, useRef, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { createThemedStyles, font, radius, spacing, useAppTheme, useResponsiveLayout } from '@/components/ui';
import type { GameContent } from '@/contracts/games';
import { shuffled } from '@/core/lists';
import { GameStatus } from './GameParts';
import { type GameProps, useRoundTime } from './useQuestionRound';

const MATCH_MS = 350;
/**
 * A miss stays up longer than a match, since its two tiles turn face down again afterwards.
 */
const MISS_MS = 800;

/** Terms and their meanings, face down: two that belong together stay open. */
export function FlashcardGame({ content: { pairs }, onFinish }: GameProps<GameContent<'flashcard'>>) {
  useAppTheme();
  const { isTablet } = useResponsiveLayout();
  const seconds = useRoundTime();
  // Shuffled in the state initializer, so once per mount: doing it in the render body would move
  // the tiles on each redraw. A later change of pairs does not reach the deck, so a new round
  // needs a remount.
  const [deck] = useState(() =>
    shuffled(
      pairs.flatMap(({ id, term, def }) => [
        { key: `${id}_t`, pairId: id, text: term },
        { key: `${id}_d`, pairId: id, text: def },
      ]),
      Math.random,
    ),
  );
  // Taps can come before a redraw, so the board itself is what counts; `draw` only shows it.
  const board = useRef({ open: [] as typeof deck, matched: new Set<string>(), wrong: 0 }).current;
  const [, draw] = useState(0);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Leaving during the delay cancels the pending settle, so a round that is gone cannot call
  // onFinish.
  useEffect(() => () => clearTimeout(timer.current), []);
  // Changing the ref alone does not make React render; the new count does.
  const redraw = () => draw((count) => count + 1);

  function tap(tile: (typeof deck)[number]) {
    const { open, matched } = board;
    // Two open tiles block further taps until settle empties the list, so one timer at most is
    // pending. The includes check keeps a tile from being matched with itself.
    if (open.length === 2 || open.includes(tile) || matched.has(tile.pairId)) return;
    open.push(tile);
    if (open.length === 2) {
      const match = open[0].pairId === open[1].pairId;
      // A miss is counted here and shows with the redraw below, while a match is counted only when
      // the timer settles it.
      if (!match) board.wrong++;
      timer.current = setTimeout(settle, match ? MATCH_MS : MISS_MS, match);
    }
    redraw();
  }

  function settle(match: boolean) {
    // The pairId has to be read before the next line empties the list.
    if (match) board.matched.add(board.open[0].pairId);
    board.open = [];
    redraw();
    const correct = board.matched.size;
    // A miss cannot complete the board. With 6 pairs, the first five matches return here and the
    // sixth goes on to onFinish.
    if (!match || correct < pairs.length) return;
    // Misses do not lower the score: 6 pairs give 60 however many tries they took.
    onFinish({ score: 10 * correct, correct, wrong: board.wrong, durationSeconds: seconds() });
  }

  return (
    <View style={{ gap: spacing.lg }}>
      <GameStatus texts={[`已配对 ${board.matched.size} / ${pairs.length}`, `翻错 ${board.wrong}`]} />
      <View style={styles.board}>
        {deck.map((tile, index) => {
          const matched = board.matched.has(tile.pairId);
          // Once settle has emptied the open list, a matched tile stays visible through the set
          // and a missed one falls back to its question mark.
          const shown = matched || board.open.includes(tile);
          return (
            <Pressable
              key={tile.key}
              accessibilityRole="button"
              accessibilityLabel={shown ? `${tile.text}${matched ? '，已配对' : ''}` : `第 ${index + 1} 张，未翻开`}
              accessibilityState={{ disabled: matched }}
              onPress={() => tap(tile)}
              style={({ pressed }) => [
                styles.tile,
                shown && styles.shown,
                matched && styles.matched,
                pressed && styles.pressed,
              ]}
            >
              <Text
                numberOfLines={shown ? 5 : 1}
                style={shown ? [styles.text, isTablet && styles.largeText] : styles.back}
              >
                {shown ? tile.text : '?'}
              </Text>
            </Pressable>
          );
        })}
      </View>
      <Text style={styles.hint}>翻开两张卡片，把「术语」和「释义」配成一对。</Text>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  board: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'center',
    gap: spacing.sm,
    width: '100%',
    maxWidth: 580,
    alignSelf: 'center',
  },
  tile: {
    width: '23%',
    aspectRatio: 0.7,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 5,
    borderWidth: 1.5,
    borderColor: colors.brand,
    borderRadius: radius.md,
    backgroundColor: colors.brand,
  },
  shown: { backgroundColor: colors.surface },
  matched: { borderColor: colors.success, backgroundColor: colors.successTint },
  pressed: { transform: [{ scale: 0.96 }] },
  back: { fontSize: font.display, fontWeight: font.w_bold, color: colors.onBrand },
  text: { fontSize: font.tiny, lineHeight: 16, textAlign: 'center', color: colors.ink },
  largeText: { fontSize: font.body, lineHeight: 21 },
  hint: { fontSize: font.small, textAlign: 'center', color: colors.muted },
}));
