/*
 * Turns the result of an answer into one short line for the pet, drawn at random from the list
 * that fits: wrong, right, right but unsure, or a run that reaches a multiple of five.
 */
import { randomInt } from 'node:crypto';

const RIGHT = [
  '对了。再看一眼解析，看看理由和你想的是不是同一个。',
  '答对了！我在旁边悄悄点了个头。',
  '对，就是它。其他几个选项白打扮了。',
  '又认出一个。要是能讲给我听，那就是真会了。',
  '这题拿下，手感不错，往下走。',
  '没错。这个知识点说，它很高兴被你记得。',
  '稳稳的。把理由在心里说一遍，会更牢。',
  '答对啦。以后再遇见，你们就是熟人了。',
];
const WRONG = [
  '这次没对上，没关系。它已经进了错题本，过一会儿再来见你。',
  '差一点。先看解析里的“为什么”，答案反而不急着背。',
  '错在这里，总比错在考场上好。',
  '这题有点会骗人。找找是哪个词让你拐了弯。',
  '没答对也算见过面了，下次它就没那么陌生。',
  '先别急着往下。只看你选的那项错在哪儿，一句就够。',
  '这个坑我插了面小旗，过会儿我们再来认一次路。',
  '嗯，记下了。错题本来就是拿来用的，不是拿来难过的。',
];
const RIGHT_BUT_UNSURE = [
  '答对了，虽然你不太确定。看一眼解析，把“好像”变成“就是”。',
  '其实你会的。下次可以多信自己一点点。',
  '对了！刚才犹豫的是哪两个选项？把它们的区别记成一句话。',
  '猜的也好，想的也好，现在把理由补上，它就是你的了。',
];
const GOOD_RUN = [
  '连着答对 {run} 道了。我一道一道数着呢。',
  '{run} 道连对。喝口水，别让好手感口渴。',
  '{run} 连对！有人的尾巴翘起来了，我说的是我自己。',
  '已经连对 {run} 道。想停在这里，也很体面。',
];
const RUN_LENGTH = 5;

type Answered = {
  right: boolean;
  unsure: boolean;
  /** How many in a row were right, with this one. */
  run: number;
};

const oneOf = (lines: readonly string[]) => lines[randomInt(lines.length)];

/** What the pet says after an answer. */
export function petMessage({ right, unsure, run }: Answered): string {
  if (!right) return oneOf(WRONG);
  // A run of 5, 10 or 15 gets a run line even when the answer was unsure. Zero would pass the
  // modulo test too, so it is ruled out first.
  if (run > 0 && run % RUN_LENGTH === 0) return oneOf(GOOD_RUN).replace('{run}', String(run));
  return oneOf(unsure ? RIGHT_BUT_UNSURE : RIGHT);
}
