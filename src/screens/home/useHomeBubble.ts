/*
 * Runs the pet's speech bubble: one timer takes a message away, others make the pet speak when
 * there is none. They take turns through `bubble`: `say` sets it, which ends the quiet and clears
 * the speaking timers; its expiry sets null, which starts the next wait. Leaving the page clears
 * them all, and coming back begins each wait from the start.
 */
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import type { PetProfile } from '@/contracts/pet';
import { useStableCallback } from '@/core/react';
import {
  bubbleDisplayMs,
  type HomeBubble,
  type IdleContext,
  pickDailyMoodLine,
  pickIdleMessage,
  pickLearningCoachLine,
  pickWrongQuestionLine,
  randomIdleDelay,
} from '@/home/chatter';
import { useAppState } from '@/native/useAppState';
import { useAuth } from '@/session/authContext';

const GREETING_DELAY_MS = 3_000;
const COACH_DELAY_MS = 7_000;
const WRONG_QUESTION_DELAY_MS = 12_000;

/** Takes the message away once there was time to read it; not while a finger rests on it or nobody can look. */
export function useHomeBubbleExpiry(
  bubble: HomeBubble | null,
  focused: boolean,
  held: boolean,
  fontScale: number,
  setBubble: (change: (shown: HomeBubble | null) => HomeBubble | null) => void,
) {
  const inFront = useAppState() === 'active';
  useEffect(() => {
    // A pause drops the timer instead of stopping it, so after a finger is lifted the message gets
    // its full time again.
    if (!bubble || !focused || held || !inFront) return;
    // Clears only the bubble that this timer was set for; a newer one stays.
    const clear = () => setBubble((shown) => (shown === bubble ? null : shown));
    const timer = setTimeout(clear, bubbleDisplayMs(bubble, fontScale));
    return () => clearTimeout(timer);
  }, [bubble, focused, held, fontScale, inFront, setBubble]);
}

/** The one message that the pet has for the user. A new one takes the place of the last. */
export function useHomeBubble() {
  const focused = useIsFocused();
  const { fontScale } = useWindowDimensions();
  const [bubble, setBubble] = useState<HomeBubble | null>(null);
  const [held, hold] = useState(false);
  useHomeBubbleExpiry(bubble, focused, held, fontScale, setBubble);
  const say = useStableCallback((message: HomeBubble) => {
    // A hold left over from the last bubble would keep the new one from expiring.
    hold(false);
    setBubble(message);
  });
  return { bubble, say, hold };
}

/** What the pet says by itself: a greeting a day, then something now and then while it is looked at and quiet. */
export function useChatter(
  { bubble, say }: ReturnType<typeof useHomeBubble>,
  pet: PetProfile | null,
  about: IdleContext,
) {
  const focused = useIsFocused();
  const { accountId } = useAuth();
  const quiet = focused && !bubble && pet !== null;
  const greeted = useRef('');
  const greet = useStableCallback((dayKey: string, greeting: string) => {
    if (!pet) return;
    // Noted only when the greeting is spoken, so a wait that was cut short leaves it still due.
    greeted.current = greeting;
    say({ text: pickDailyMoodLine(pet, dayKey), kind: 'companion' });
  });
  useEffect(() => {
    // The day is that of UTC: at UTC+8 it changes at 08:00 local time.
    const dayKey = new Date().toISOString().slice(0, 10);
    const greeting = `${accountId || 'anonymous'}:${dayKey}`;
    if (!quiet || greeted.current === greeting) return;
    // At 3 s the greeting comes before the coach (7 s) and the wrong question (12 s); the bubble
    // it shows then cancels their timer.
    const timer = setTimeout(greet, GREETING_DELAY_MS, dayKey, greeting);
    return () => clearTimeout(timer);
  }, [quiet, accountId, greet]);

  const coached = useRef(false);
  const remindedOfWrong = useRef(false);
  useEffect(() => {
    // The wrong question may be brought up again on each visit, whereas `coached` holds for as
    // long as the page is mounted.
    if (!focused) remindedOfWrong.current = false;
  }, [focused]);
  const last = useRef('');
  const chat = useStableCallback(() => {
    if (!pet) return;
    const { learningCoach, wrongQuestion } = about;
    if (learningCoach && !coached.current) {
      coached.current = true;
      say({ text: pickLearningCoachLine(learningCoach), kind: 'coach' });
    } else if (wrongQuestion && !remindedOfWrong.current) {
      remindedOfWrong.current = true;
      say({ text: pickWrongQuestionLine(wrongQuestion), kind: 'wrong' });
    } else {
      const message = pickIdleMessage(pet, about, last.current);
      last.current = message.text;
      say(message);
    }
  });
  useEffect(() => {
    if (!quiet) return;
    // This settles only how long to wait. `chat` chooses the message when the timer fires, so both
    // must keep the same order: coach, wrong question, idle line. New values in `about` start the
    // wait afresh.
    const coachWaits = about.learningCoach && !coached.current;
    const wrongWaits = about.wrongQuestion && !remindedOfWrong.current;
    const wait = coachWaits ? COACH_DELAY_MS : wrongWaits ? WRONG_QUESTION_DELAY_MS : randomIdleDelay();
    const timer = setTimeout(chat, wait);
    return () => clearTimeout(timer);
  }, [quiet, about, chat]);
}
