/*
 * Stacks six groups of sample pieces in a fixed order, each wrapped in a KitPiece with a name and
 * a usage line. The samples are driven by the constants at the top, so adding a variant or a
 * button state there adds buttons without touching the markup. Chips and Fields hold local state,
 * so those samples react to input. Most other handlers are a shared no-op, and nothing typed or
 * tapped leaves the component that holds it.
 */
import { useState } from 'react';
import { Text } from 'react-native';
import {
  AppHeader,
  Button,
  type ButtonProps,
  Card,
  Chip,
  DisclosureNote,
  EmptyState,
  ErrorView,
  FeatureGuideCard,
  font,
  SectionHeader,
} from '@/components/ui';
import { Icon } from '@/components/ui/Icon';
import { TextField } from '@/components/ui/TextField';
import { useAppTheme } from '@/components/ui/ThemeProvider';
import { createThemedStyles } from '@/components/ui/theme';
import { KitPiece, KitRow } from './KitPiece';

/**
 * The const assertion keeps each entry a literal type, which lets a variant index LABELS without a
 * cast. A new variant needs a label there too.
 */
const VARIANTS = ['primary', 'secondary', 'ghost', 'danger'] as const;
const LABELS = { primary: '开始复习', secondary: '加入计划', ghost: '以后再说', danger: '删除' };
/**
 * Each entry is a set of props laid over the same base button. With four variants and four states,
 * Buttons draws 16 of them before the size samples.
 */
const STATES: Partial<ButtonProps>[] = [{}, { icon: 'leaf-outline' }, { disabled: true }, { loading: true }];
/**
 * Long on purpose: it goes into a full-width button, the three cards and a header title to show
 * how each one wraps or cuts its text.
 */
const LONG = '病理生理学第三章：水、电解质代谢紊乱与酸碱平衡失调（期末重点，含去年真题与老师课上反复强调的三个易错点）';
const nothing = () => {};

/** What stands on a page. */
export function KitPieces() {
  return (
    <>
      <Buttons />
      <Cards />
      <Chips />
      <Fields />
      <Headings />
      <States />
    </>
  );
}

/**
 * The state is spread after variant, label and onPress, so an entry in STATES that set one of
 * those would win over the base. Index keys work for the states because that list is constant and
 * never reordered.
 */
function Buttons() {
  return (
    <KitPiece name="Button" use="一屏只有一个 primary；其余用更安静的样式">
      {VARIANTS.map((variant) => (
        <KitRow key={variant}>
          {STATES.map((state, at) => (
            <Button key={String(at)} variant={variant} label={LABELS[variant]} onPress={nothing} {...state} />
          ))}
        </KitRow>
      ))}
      <KitRow>
        {(['sm', 'md', 'lg'] as const).map((size) => (
          <Button key={size} size={size} label={`${size} 按钮`} icon="add" onPress={nothing} />
        ))}
      </KitRow>
      <Button full size="lg" label="保存" onPress={nothing} />
      <Button full variant="secondary" icon="calendar-outline" label={LONG} onPress={nothing} />
    </KitPiece>
  );
}

/**
 * The hook's result is dropped here, as the colours reach the text through styles.text. It is
 * still a hook, so it has to stay at the top level of the component.
 */
function Cards() {
  useAppTheme();
  return (
    <KitPiece name="Card" use="glass 随皮肤变化；solid 更朴素；flat 用于次要提示">
      {(['glass', 'solid', 'flat'] as const).map((tone) => (
        <Card key={tone} tone={tone}>
          <Text style={styles.text}>{`${tone}：${LONG}`}</Text>
        </Card>
      ))}
    </KitPiece>
  );
}

/**
 * One string holds the choice, so exactly one chip of the first row is selected at a time. Tapping
 * the selected chip sets the same value again and does not clear it.
 */
function Chips() {
  const [chosen, setChosen] = useState('内科');
  return (
    <KitPiece name="Chip" use="筛选与标签；没有 onPress 时只作展示">
      <KitRow>
        {['内科', '外科', '妇产科', '儿科'].map((label) => (
          <Chip key={label} label={label} selected={label === chosen} onPress={() => setChosen(label)} />
        ))}
      </KitRow>
      <KitRow>
        <Chip label="收藏" icon="star" selected onPress={nothing} />
        <Chip label="中性" tone="neutral" selected onPress={nothing} />
        <Chip label="只展示" icon="time-outline" />
      </KitRow>
    </KitPiece>
  );
}

/**
 * The search field and the multiline field share note, so text typed in one appears in the other.
 * The password sample has a fixed four-character value without a change handler, which agrees with
 * its error asking for at least eight.
 */
function Fields() {
  const { colors } = useAppTheme();
  const [name, setName] = useState('林小满');
  const [note, setNote] = useState('');
  return (
    <KitPiece name="TextField" use="全应用唯一的输入框，输入法组词时不会误提交">
      <TextField label="昵称" value={name} onChangeText={setName} hint="珀珀会这样叫你" />
      <TextField label="密码" value="1234" secureTextEntry error="密码至少 8 位" />
      <TextField
        accessibilityLabel="搜索"
        value={note}
        onChangeText={setNote}
        placeholder="搜索名称"
        left={<Icon name="search" size={18} color={colors.muted} style={styles.lead} />}
      />
      <TextField label="邮箱" value="不可编辑" editable={false} />
      <TextField label="备注" value={note} onChangeText={setNote} multiline placeholder="写点什么" />
    </KitPiece>
  );
}

/**
 * A bare header comes first and a full one after it, so the title's position can be compared with
 * and without a back button and a right-hand action.
 */
function Headings() {
  return (
    <KitPiece name="AppHeader · SectionHeader" use="标题位置不随两侧按钮变化">
      <AppHeader title="学习计划" />
      <AppHeader
        eyebrow="病理生理学"
        title={LONG}
        onBack={nothing}
        right={<Button size="sm" variant="secondary" label="编辑" onPress={nothing} />}
      />
      <SectionHeader
        title="今天"
        subtitle="3 项计划，约 50 分钟"
        right={<Button size="sm" variant="ghost" label="全部" onPress={nothing} />}
      />
      <FeatureGuideCard
        title="错题本怎么用"
        description="做错的题会自动收进来，按遗忘曲线安排复习。"
        points={['左滑可以移出', '点一下题目，看当时的答案与解析']}
      />
      <DisclosureNote separated>
        内容由规则生成，仅供学习参考，不能代替医嘱。用药与诊疗请以老师和医院的要求为准。
      </DisclosureNote>
    </KitPiece>
  );
}

function States() {
  return (
    <KitPiece name="EmptyState · ErrorView" use="没有内容、没有加载出来">
      <Card>
        <EmptyState
          title="还没有错题"
          hint="做完一组练习，做错的题会自动出现在这里。"
          action={<Button size="sm" label="去练习" onPress={nothing} />}
        />
      </Card>
      <Card>
        <ErrorView onRetry={nothing} />
      </Card>
    </KitPiece>
  );
}

/**
 * The lead margin belongs to the search icon, which is passed to TextField as its left element.
 */
const styles = createThemedStyles((colors) => ({
  text: { fontSize: font.body, lineHeight: 22, color: colors.inkSoft },
  lead: { marginLeft: 12 },
}));
