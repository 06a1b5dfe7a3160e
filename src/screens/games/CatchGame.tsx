/*
 * Plays a catching game on a field as wide as its place on the page. The rules and their state
 * live in the object from `createCatchRound`; React only shows its `view`. On each frame `Round`
 * steps it by the time gone by, moves the pet and passes the view on, until `finished` leads to
 * `onFinish`. `Field` turns touch, mouse and keys into calls on the round, `Falling` animates an
 * item without the frame loop, and `Quiz` passes on an answer and then resumes play.
 */
import { useEffect, useRef, useState } from 'react';
import {
  Animated,
  Easing,
  type GestureResponderEvent,
  type LayoutChangeEvent,
  Platform,
  Text,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import {
  Button,
  Card,
  createThemedStyles,
  font,
  HEADER_CONTENT_INSET,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type { GameContent } from '@/contracts/games';
import { useStableCallback } from '@/core/react';
import {
  CATCH_FALL_END,
  CATCH_FALL_SPEED,
  type CatchItem,
  type CatchRound,
  createCatchRound,
  PET_WIDTH,
  stateLabel,
} from '@/games/catchRound';
import { AppImage } from '@/native/AppImage';
import { useNativeDriver } from '@/native/animation';
import { CATCH_FIELDS, CATCH_PIECES } from '@/pet/catchPictures';
import { GameStatus } from './GameParts';
import type { GameProps } from './useQuestionRound';

const FIELD_HEIGHT = 430;
const ITEM_WIDTH = 32;
/** The header, the row of the score, and the page's edge: a phone on its side shows the lower part of the field. */
const AROUND_FIELD = HEADER_CONTENT_INSET + 60;
const PET_BOTTOM = 6;
/**
 * The way to steer for each key; other keys give undefined, which `onKeyDown` leaves to the
 * browser.
 */
const ARROWS: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1 };
/**
 * Seconds left at which the time turns into a warning.
 */
const LOW = 5;
/**
 * How long the reply to an answer stays before play goes on.
 */
const FEEDBACK_MS = 1400;

/** Good things fall, and some bad ones: the pet runs after the finger, the mouse or the arrow keys. */
export function CatchGame(props: GameProps<GameContent<'catch'>>) {
  // Zero until the first layout. `Round` mounts only with a real width, because its round is
  // created from it.
  const [width, setWidth] = useState(0);
  const measured = ({ nativeEvent }: LayoutChangeEvent) => setWidth(nativeEvent.layout.width);
  return <View onLayout={measured}>{width > 0 ? <Round {...props} width={width} /> : null}</View>;
}

function Round({ content, onFinish, width }: GameProps<GameContent<'catch'>> & { width: number }) {
  useAppTheme();
  // Created once with the first width. A later width goes through `resize`, so turning the phone
  // does not start the game over.
  const [round] = useState(() => createCatchRound({ content, width }));
  const [view, setView] = useState(round.view);
  const [pet] = useState(() => new Animated.Value(round.petX));
  useEffect(() => round.resize(width), [round, width]);
  const finish = useStableCallback(() => onFinish(round.result()));
  useEffect(() => {
    // Undefined on the first frame, which therefore steps by 0 and not by the whole timestamp:
    // frames at 5000 and 5016 give steps of 0 and 16.
    let last: number | undefined;
    let petX = round.petX;
    let frame = requestAnimationFrame(function draw(time) {
      round.step(last === undefined ? 0 : time - last);
      last = time;
      // The pet moves through its `Animated.Value`, so a change of place alone needs no render.
      if (petX !== round.petX) {
        petX = round.petX;
        pet.setValue(petX);
      }
      // The same record as before draws nothing.
      setView(round.view);
      // No frame is asked for after the last one, so the result is handed over once.
      if (round.view.finished) finish();
      else frame = requestAnimationFrame(draw);
    });
    return () => cancelAnimationFrame(frame);
  }, [round, pet, finish]);

  const time = `⏱ ${view.remaining}s`;
  return (
    <View style={{ gap: spacing.md }}>
      <GameStatus
        texts={[`得分 ${view.score}`, round.learn ? stateLabel(view.streak) : '', time]}
        warning={view.remaining <= LOW ? time : undefined}
      />
      <Field round={round} quiz={view.paused ? <Quiz round={round} question={view.question} /> : null}>
        {view.items.map((item) => (
          <Falling key={item.id} item={item} still={view.paused || view.finished} />
        ))}
        <Animated.View style={[styles.pet, { transform: [{ translateX: pet }] }]}>
          <AppImage source={CATCH_PIECES.mipo} contentFit="contain" style={styles.petPicture} />
        </Animated.View>
      </Field>
      <Text style={styles.hint}>
        {round.learn
          ? '拖动移动珀珀接 🪙⭐📖⏳；弹题时答对进入学习状态，奖励更高～'
          : '拖动屏幕移动珀珀，接 🪙⭐📖，⏳可加时，避开 😈☁️💢'}
      </Text>
    </View>
  );
}

type FieldProps = { round: CatchRound; quiz: React.ReactNode; children: React.ReactNode };

function Field({ round, quiz, children }: FieldProps) {
  useAppTheme();
  const field = useRef<View>(null);
  // The field's left edge in the window. It is a ref because only the handlers read it, and it
  // stays 0 until the measuring has called back.
  const left = useRef(0);
  const window = useWindowDimensions();
  const measure = () =>
    field.current?.measureInWindow((x) => {
      left.current = x;
    });
  // biome-ignore lint/correctness/useExhaustiveDependencies: a wider window moves the field without changing it
  useEffect(measure, [window.width]);
  // Turns a place on the page into one in the field: a touch at 210 with the edge at 40 moves the
  // pet to 170.
  const follow = ({ nativeEvent }: GestureResponderEvent) => round.movePet(nativeEvent.pageX - left.current);
  // What a browser adds: the mouse leads without a button held, and so do the arrow keys.
  const browser = {
    tabIndex: 0,
    onPointerMove: ({ nativeEvent }: { nativeEvent: { clientX: number } }) =>
      round.movePet(nativeEvent.clientX - left.current),
    onKeyDown: (event: { key: string; preventDefault(): void }) => {
      const way = ARROWS[event.key];
      if (!way) return;
      // Keeps the arrow keys from scrolling the page; keys that do not steer have already
      // returned.
      event.preventDefault();
      round.steer(way, true);
    },
    onKeyUp: ({ key }: { key: string }) => round.steer(ARROWS[key], false),
    // A key let go after the focus has left sends no `keyup` here, and the pet would run on.
    onBlur: () => round.steer(0, true),
  };
  const playing = quiz === null;
  // Takes the focus at the start and again after each quiz, whose buttons may have had it; without
  // it the arrow keys would not reach the field.
  useEffect(() => {
    if (playing && Platform.OS === 'web') field.current?.focus();
  }, [playing]);
  return (
    <View
      ref={field}
      accessible
      accessibilityLabel="游戏区，左右移动珀珀"
      onLayout={measure}
      onStartShouldSetResponder={() => true}
      onMoveShouldSetResponder={() => true}
      onResponderTerminationRequest={() => false}
      onResponderGrant={(event) => {
        // The pet already follows the first touch, so a tap without a move leads it too.
        follow(event);
        // Or the page would scroll away with a finger that strays up or down.
        return true;
      }}
      onResponderMove={follow}
      {...(browser as object)}
      style={[styles.field, { height: Math.min(FIELD_HEIGHT, window.height - AROUND_FIELD) }, noScroll]}
    >
      <View style={styles.sky}>
        <AppImage source={CATCH_FIELDS[round.learn ? 'learn' : 'normal']} contentFit="cover" style={styles.ground} />
        {children}
      </View>
      {quiz}
    </View>
  );
}

/**
 * `touchAction` is a browser style that `ViewStyle` does not list, hence the cast.
 */
const noScroll = Platform.OS === 'web' ? ({ touchAction: 'none' } as unknown as ViewStyle) : null;

/** Falls by itself until the rules say otherwise: no frame of the game has to draw it. */
function Falling({ item: { x, startY, kind }, still }: { item: CatchItem; still: boolean }) {
  useAppTheme();
  const [y] = useState(() => new Animated.Value(startY));
  useEffect(() => {
    // Runs again whenever `startY` or `still` changes, so `startY` has to be the height at which
    // the item should stand at that moment. While still, it rests there.
    y.setValue(startY);
    if (still) return;
    // Distance over speed: 400 to fall at 0.2 per millisecond would take 2000 ms. The lower bound
    // keeps the duration positive for an item already at the end. Linear easing keeps the speed
    // even on the way.
    const duration = Math.max(1, Math.round((CATCH_FALL_END - startY) / CATCH_FALL_SPEED));
    const fall = Animated.timing(y, { toValue: CATCH_FALL_END, duration, easing: Easing.linear, useNativeDriver });
    fall.start();
    return () => fall.stop();
  }, [y, startY, still]);
  return (
    <Animated.View style={[styles.item, { left: x - ITEM_WIDTH / 2, transform: [{ translateY: y }] }]}>
      <AppImage source={CATCH_PIECES[kind.piece]} contentFit="contain" style={styles.itemPicture} />
    </Animated.View>
  );
}

/** A quick question between two coins. Play goes on a moment after the answer. */
function Quiz({ round, question }: { round: CatchRound; question: CatchRound['view']['question'] }) {
  useAppTheme();
  // Kept from the first draw, so the reply goes on showing this question whatever the view holds
  // after the answer.
  const [asked] = useState(question);
  const [right, setRight] = useState<boolean | null>(null);
  useEffect(() => {
    // Nothing is timed until there is a verdict. Unmounting clears the timer, so `resume` is not
    // called late.
    if (right === null) return;
    const timer = setTimeout(round.resume, FEEDBACK_MS);
    return () => clearTimeout(timer);
  }, [right, round]);
  const choose = (label: string, choice: boolean) => (
    <Button label={label} style={{ flex: 1 }} onPress={() => setRight((held) => round.answer(choice) ?? held)} />
  );
  return (
    <View style={styles.quiz}>
      <Card tone="solid" style={{ gap: spacing.md }}>
        <Text style={styles.quizLead}>快问快答 · 判断对错</Text>
        <Text style={styles.statement}>{asked?.statement}</Text>
        {right === null ? (
          <View style={{ flexDirection: 'row', gap: spacing.md }}>
            {choose('✓ 对', true)}
            {choose('✗ 错', false)}
          </View>
        ) : (
          <Text accessibilityLiveRegion="polite" style={[styles.answer, right ? styles.right : styles.wrong]}>
            {right
              ? '答对啦！学习状态提升～'
              : `没关系，这题珀珀帮你记下来${asked?.explain ? `：${asked.explain}` : '。'}`}
          </Text>
        )}
      </Card>
    </View>
  );
}

/**
 * The sky keeps its full height and hangs on the bottom edge, so a lower field cuts off the top:
 * at 300, the upper 130 of 430 are hidden. The pet's negative `left` makes its `translateX` the
 * place of its middle.
 */
const styles = createThemedStyles((colors) => ({
  field: { borderRadius: radius.lg, overflow: 'hidden', backgroundColor: colors.brandTintStrong },
  sky: { position: 'absolute', bottom: 0, width: '100%', height: FIELD_HEIGHT },
  ground: { position: 'absolute', bottom: 0, width: '100%', minHeight: '100%', aspectRatio: 3 / 4 },
  item: { position: 'absolute', top: -ITEM_WIDTH / 2, width: ITEM_WIDTH, height: ITEM_WIDTH },
  itemPicture: { width: '100%', height: '100%' },
  pet: { position: 'absolute', bottom: PET_BOTTOM, left: -PET_WIDTH / 2, width: PET_WIDTH, height: PET_WIDTH },
  petPicture: { width: '100%', height: '100%' },
  quiz: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    justifyContent: 'center',
    padding: spacing.lg,
    backgroundColor: colors.overlay,
  },
  quizLead: { fontSize: font.small, color: colors.muted },
  statement: { fontSize: font.h3, lineHeight: 26, fontWeight: font.w_medium, color: colors.ink },
  answer: { fontSize: font.body, lineHeight: 22 },
  right: { color: colors.successText },
  wrong: { color: colors.dangerText },
  hint: { fontSize: font.small, lineHeight: 20, textAlign: 'center', color: colors.muted },
}));
