/*
 * Shows the question components in three situations: a single-choice question that can be
 * answered, a multiple-choice one that can be toggled, and a finished mock exam. Local state holds
 * the picked indexes and passes them to QuestionOptions, while the explanations and the exam
 * result are fixed sample data. Answers are zero-based positions in the options arrays throughout,
 * so reordering an array means changing its answer indexes as well.
 */
import { useState } from 'react';
import { Text } from 'react-native';
import { MockExamResultCard } from '@/components/MockExamResultCard';
import { QuestionExplanation } from '@/components/QuestionExplanation';
import { QuestionOptions } from '@/components/QuestionOptions';
import { createThemedStyles, font, useAppTheme } from '@/components/ui';
import { toggleMultipleSelection } from '@/exam/answerSelection';
import { KitSection } from './KitSection';

/**
 * The third entry is long so that wrapping shows, and it is also the right answer, index 2.
 */
const options = [
  'A. 急性前壁心肌梗死',
  'B. 不稳定型心绞痛',
  'C. 主动脉夹层，累及升主动脉并向腹主动脉延伸，伴有右侧冠状动脉开口受压',
  'D. 急性肺栓塞',
];
/**
 * One string carries the topic, a passage for each option from A to D and a closing pitfall. Its
 * verdict on C has to agree with the answer index 2 passed beside it.
 */
const explanation =
  '本题考查：胸痛的鉴别诊断。答案解析：突发撕裂样胸痛、两臂血压相差超过20mmHg，应首先想到主动脉夹层。A项：错误，心电图没有ST段抬高。B项：疼痛多在数分钟内缓解。C项：正确，疼痛性质、血压差和纵隔增宽都支持它。D项：多有低氧血症和下肢静脉血栓。易错点：夹层累及冠状动脉时，心电图也会像心肌梗死。';

export function KitQuestions() {
  useAppTheme();
  // Null means not answered yet. Nothing here sets it back to null, so the question can be tried
  // again only after the component is mounted anew.
  const [picked, setPicked] = useState<number | null>(null);
  // Starts with index 1 ticked, so a selected checkbox is visible at once. The updater form
  // toggles against the latest selection, and the 4 passed to the toggle matches the number of
  // options listed.
  const [several, setSeveral] = useState<number[]>([1]);
  // Compared with null because index 0 is a valid pick that a truthiness test would miss. Picking
  // A gives selected [0], correct [2] and locked true, and brings in the explanation. The mark for
  // label A then reads "✕ A." if its outcome is wrong, and plain "A." while there is no outcome.
  const answered = picked !== null;
  return (
    <KitSection title="题目" note="选项从第一眼到答案，以及为什么。">
      <Text style={styles.question}>男，56岁。突发胸背部撕裂样疼痛2小时，两臂血压相差30mmHg。最可能的诊断是</Text>
      <QuestionOptions
        role="button"
        options={options}
        selected={answered ? [picked] : []}
        correct={answered ? [2] : undefined}
        locked={answered}
        onPick={setPicked}
        mark={(label, outcome) => `${outcome ? { right: '✓ ', wrong: '✕ ' }[outcome] : ''}${label}.`}
      />
      {answered ? (
        <QuestionExplanation
          explanation={explanation}
          options={options}
          answer={2}
          selectedAnswer={picked}
          memoryTip="撕裂痛、压差大，先把夹层放心上。"
        />
      ) : null}
      <Text style={styles.question}>可以用于治疗心力衰竭的药物有</Text>
      <QuestionOptions
        role="checkbox"
        options={['沙库巴曲缬沙坦', '美托洛尔', '达格列净', '维拉帕米']}
        selected={several}
        onPick={(index) => setSeveral((held) => toggleMultipleSelection(held, index, 4))}
      />
      <QuestionExplanation
        compact
        optionAnalysisMode="reason_only"
        explanation="A项：抑制脑啡肽酶并阻断血管紧张素受体。D项：负性肌力作用会加重心衰。"
        options={['沙库巴曲缬沙坦', '美托洛尔', '达格列净', '维拉帕米']}
        correctAnswers={[0, 1, 2]}
        commonMistake="急性失代偿期不要新加β受体阻滞剂。"
      />
      <MockExamResultCard
        result={{
          score: 86,
          totalScore: 100,
          scoreBandMessage: '基础扎实，再补一补心血管急症就更稳了。',
          correctCount: 24,
          answeredQuestions: 25,
          totalQuestions: 25,
          expReward: 120,
          coinReward: 30,
        }}
        detailLoading={false}
        wrongDetail={[
          {
            questionId: 'kit',
            isCorrect: false,
            subject: '内科学',
            question: '为明确诊断，首选的检查是',
            options: ['A. 胸部X线片', 'B. 主动脉CTA', 'C. 冠状动脉造影'],
            correctAnswer: 1,
            selectedAnswer: 0,
            mnemonic: '夹层看全程，造影加CT。',
            explanation: 'A项：只能看到纵隔增宽。B项：能显示内膜片和累及范围。',
            group: {
              groupId: 'kit',
              itemOrder: 1,
              itemCount: 3,
              questionType: 'A3A4',
              layoutMode: 'shared_stem',
              sharedOptions: null,
              sharedStem: '男，56岁。突发胸背部撕裂样疼痛2小时，两臂血压相差30mmHg。',
            },
          },
        ]}
      />
    </KitSection>
  );
}

const styles = createThemedStyles((colors) => ({
  question: { fontSize: font.h3, lineHeight: 26, fontWeight: font.w_semibold, color: colors.ink },
}));
