/*
 * Draws the bottom sheet in which one activity is picked, with a different list of rows for food,
 * study, work and play. The chooser wraps its act, dialog and close callbacks into begin, buy,
 * refuse and offer, and a press in a list ends in one of these. The lists keep no state: what a
 * row shows and whether it can be pressed is worked out on each render from the pet, the catalog
 * and the off flag. Starting something closes the sheet first, while buying and explaining leave
 * it open.
 */
import { Text, View } from 'react-native';
import { EducationOutfitProgressCard } from '@/components/pet/EducationOutfitProgressCard';
import {
  AppBottomSheet,
  type AppDialogApi,
  createThemedStyles,
  font,
  type IconName,
  ProgressBar,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type { PetFood, PetJob, PetToy } from '@/contracts/pet';
import { useLast } from '@/core/react';
import { ownEntry } from '@/core/text';
import { costsOf, jobState, minutesOf } from '@/home/jobs';
import { buyFood, buyToy, feed, type PetAction, petActions, playToy, studyStart, workStart } from '@/home/petActions';
import { petNameOf } from '@/home/petChanges';
import { JOB_ICONS, TOY_ICONS } from '@/pet/activityIcons';
import { activityRecovery, type CareRecovery, type CareRecoveryTarget, recoveryDialog } from '@/pet/careRecovery';
import { educationLabel } from '@/pet/catalogPolicy';
import { HOME_ICONS } from '@/pet/homeIcons';
import { finishedSchoolText, type StudySubject, studyStage } from '@/pet/studyStage';
import type { Home } from '../useHomePet';
import { CareRow } from './CareRow';

export type ActivityKind = 'feed' | 'study' | 'work' | 'play';

type ChooserProps = {
  activity: ActivityKind | null;
  home: Home;
  busy: boolean;
  act(title: string, action: PetAction): Promise<void>;
  dialog: AppDialogApi;
  onClose(): void;
  onRecover(target: CareRecoveryTarget): void;
};
export type MipoActivityChooserProps = ChooserProps & { visible: boolean };

/**
 * The lists get neither the activity nor the dialog: which list is drawn already settles the kind,
 * and messages go out through refuse and offer.
 */
type ListProps = Omit<ChooserProps, 'activity' | 'dialog'> & {
  /** Begins it, with the sheet out of the way. */
  begin(action: PetAction): void;
  /** Buys it; the row then offers to use it. */
  buy(action: PetAction): void;
  /**
   * Only explains why a press does nothing; the dialog has a single button that dismisses it.
   */
  refuse(title: string, message: string): void;
  /**
   * Explains as well, but for a state that care can mend: the dialog is built from the recovery
   * and can lead on through onRecover.
   */
  offer(title: string, recovery: CareRecovery): void;
  /**
   * Set while busy or when the home is read-only, and takes the press away from the rows. Dimming
   * follows readOnly instead, so a short busy spell blocks presses without making the whole list
   * flicker.
   */
  off: boolean;
};

const TITLES: Record<ActivityKind, string> = {
  feed: '给珀珀吃点什么',
  study: '今天学什么',
  work: '选择打工职业',
  play: '陪珀珀放松一下',
};
/**
 * Needs one entry for each ActivityKind, or indexing it by kind no longer type-checks. The
 * components are declared further down, which works because function declarations are hoisted.
 */
const LISTS = { feed: FoodList, study: StudyList, work: JobList, play: ToyList };

/** What the pet does next: a meal, a lesson, a job or a game. */
export function MipoActivityChooser({ activity, dialog, ...props }: MipoActivityChooserProps) {
  const { home, busy, act, onClose, onRecover, visible } = props;
  // The activity may be null, yet the title and the list need a real kind, so food stands in when
  // there is no last one.
  const kind = useLast(activity).last ?? 'feed';
  // The capital letter matters: JSX would take a lowercase name for a built-in element.
  const List = LISTS[kind];
  return (
    <AppBottomSheet
      visible={visible}
      title={TITLES[kind]}
      subtitle={subtitleOf(kind, home)}
      onClose={onClose}
      contentStyle={{ gap: spacing.sm }}
    >
      <List
        {...props}
        off={busy || home.readOnly}
        begin={(action) => {
          // Closing comes before the action, and nothing here waits for its promise. The buy
          // callback below leaves the sheet open so that the bought item can be used from the same
          // row.
          onClose();
          void act('互动', action);
        }}
        buy={(action) => void act('互动', action)}
        refuse={(title, message) =>
          dialog.showDialog({ title, message, tone: 'warning', actions: [{ label: '知道了', cancel: true }] })
        }
        offer={(title, recovery) => dialog.showDialog(recoveryDialog(title, recovery, onRecover))}
      />
    </AppBottomSheet>
  );
}

/**
 * Three kinds have a fixed sentence and return early; only study has to look up the stage. Without
 * a policy there is no duration to tell, so the stage name stands alone.
 */
function subtitleOf(kind: ActivityKind, { pet, catalog }: Home): string {
  if (kind === 'feed') return '先用已经拥有的食物，没有时也可以用金币补充';
  if (kind === 'work') return '不同职业的时长、消耗和金币奖励都不同';
  if (kind === 'play') return '直接陪伴不用玩具；使用玩具每次消耗 1 个';
  const { policy } = studyStage(catalog, pet);
  const stage = `${educationLabel(catalog, pet.education)}阶段`;
  return policy ? `${stage} · 每次约 ${minutesOf(policy.durationMs)} 分钟` : stage;
}

/**
 * The owned count picks the button: with 2 in stock the row offers feeding, with 0 it offers
 * buying, which is disabled at 10 coins for a price of 12. Unlike the other three lists, feeding
 * starts without asking activityRecovery.
 */
function FoodList({ home: { pet, catalog, readOnly }, off, begin, buy }: ListProps) {
  const row = (food: PetFood) => {
    // A food the pet never had may have no entry, which counts as none.
    const owned = pet.foods[food.id] ?? 0;
    const gains = `饱腹 +${food.satiety} · 精力 +${food.stamina}`;
    return (
      <CareRow
        key={food.id}
        title={food.name}
        detail={`${gains} · ${owned > 0 ? `已有 ${owned}` : `${food.price} 金币`}`}
        picture={HOME_ICONS.feed}
        dimmed={readOnly}
        button={
          owned > 0
            ? { label: '喂食', disabled: off, onPress: () => begin(feed(food.id)) }
            : {
                label: '购买',
                secondary: true,
                disabled: off || pet.coins < food.price,
                onPress: () => buy(buyFood(food.id)),
              }
        }
      />
    );
  };
  return catalog.foods.map(row);
}

/**
 * Button labels by toy id; a toy without an entry here gets the general word for using it.
 */
const USE_WORDS: Readonly<Record<string, string>> = {
  ball: '抛球',
  puzzle: '拼一拼',
  console: '一起玩',
  kite: '放风筝',
  blocks: '搭积木',
  music_box: '听音乐',
};

function ToyList({ home: { pet, catalog, readOnly }, off, begin, buy, offer }: ListProps) {
  // Both free play and play with a toy pass through here, so neither starts while activityRecovery
  // reports something to be cared for first.
  function play(action: PetAction) {
    const recovery = activityRecovery(catalog, pet, { kind: 'play' });
    if (recovery) offer('先照顾一下珀珀', recovery);
    else begin(action);
  }
  const row = (toy: PetToy) => {
    const owned = pet.toys[toy.id] ?? 0;
    // An affection of 0 yields false, which the filter drops before joining: spirit 5, affection 0
    // and 2 owned read “心情 +5 · 剩余 2 个”.
    const gains = [`心情 +${toy.spirit}`, toy.affection > 0 && `默契反馈 +${toy.affection}`];
    const picture = ownEntry(TOY_ICONS, toy.id);
    return (
      <CareRow
        key={toy.id}
        title={toy.name}
        detail={[...gains, owned > 0 ? `剩余 ${owned} 个` : `${toy.price} 金币 / 个`].filter(Boolean).join(' · ')}
        picture={picture}
        icon={picture ? undefined : 'game-controller-outline'}
        dimmed={readOnly}
        button={
          owned > 0
            ? { label: ownEntry(USE_WORDS, toy.id) ?? '使用', disabled: off, onPress: () => play(playToy(toy.id)) }
            : {
                label: '购买',
                secondary: true,
                disabled: off || pet.coins < toy.price,
                onPress: () => buy(buyToy(toy.id)),
              }
        }
      />
    );
  };
  // The free row comes first and depends on neither stock nor coins, so there is something to pick
  // even when the catalog has no toys.
  return (
    <>
      <CareRow
        title="陪伴一会儿"
        detail="不用准备玩具，也能陪珀珀放松一下"
        icon="happy-outline"
        sign="play-circle-outline"
        dimmed={readOnly}
        onPress={off ? undefined : () => play(petActions.playFree)}
      />
      {catalog.toys.map(row)}
    </>
  );
}

function JobList({ home: { pet, catalog, readOnly }, off, begin, refuse, offer }: ListProps) {
  const row = (job: PetJob) => {
    const { locked, canStart, reason } = jobState(catalog, pet, job);
    // Care can't unlock a job, so a locked one skips this check and keeps the reason given by
    // jobState.
    const recovery = locked ? null : activityRecovery(catalog, pet, { kind: 'work', staminaRequired: job.staminaCost });
    // The recovery's message wins over the plain reason. An empty message means that nothing is in
    // the way, and the row then shows the costs in its place.
    const message = recovery?.message ?? reason;
    // Changes the look only. A faint row can still be pressed unless off is set, so that press can
    // tell what is missing.
    const faint = readOnly || locked || !canStart || recovery !== null;
    const picture = ownEntry(JOB_ICONS, job.id);
    const press = () => {
      if (recovery) offer('珀珀现在还不能打工', recovery);
      else if (message) refuse(locked ? '职业尚未解锁' : '珀珀现在还不能打工', message);
      else begin(workStart(job.id));
    };
    const pay = `${minutesOf(job.durationMs)} 分钟 · +${job.coinReward} 金币`;
    return (
      <CareRow
        key={job.id}
        title={job.name}
        detail={`${pay}\n${message || costsOf(job)}`}
        warning={message !== ''}
        picture={picture}
        icon={picture ? undefined : 'briefcase-outline'}
        sign={faint ? 'lock-closed-outline' : 'play-circle-outline'}
        dimmed={faint}
        onPress={off ? undefined : press}
      />
    );
  };
  return catalog.jobs.map(row);
}

const SUBJECT_ICONS: Record<StudySubject['state'], IconName> = {
  completed: 'checkmark-circle-outline',
  current: 'book-outline',
  ahead: 'lock-closed-outline',
};

function StudyList({ home, off, begin, refuse, offer, onClose }: ListProps) {
  useAppTheme();
  const { pet, catalog, readOnly } = home;
  const { policy, done, required, current, subjects } = studyStage(catalog, pet);
  // Without a policy no stamina need is passed on, and the check runs on the pet's state alone.
  const recovery = activityRecovery(catalog, pet, { kind: 'study', staminaRequired: policy?.staminaCost });
  const progress = `${educationLabel(catalog, pet.education)} · ${done}/${required} 次`;

  // The state is checked before the recovery, so finished and later subjects explain themselves
  // even when the pet needs care. Only the current subject can start a lesson.
  function press(subject: StudySubject, index: number) {
    if (subject.state === 'completed') {
      // True when the whole stage is done, whichever subject was pressed: at 3 of 5 the hint
      // points to the current subject, at 5 of 5 the closing text appears.
      const isLast = done >= required;
      return refuse(
        '已经完成',
        isLast ? finishedSchoolText(petNameOf(pet)) : '这一项已经完成啦，继续完成当前学习内容吧。',
      );
    }
    if (subject.state === 'ahead') {
      // Relies on a subject that is ahead never being first in the list. The one named is the
      // direct predecessor, which may itself still be ahead.
      return refuse('还没轮到这里', `先完成“${subjects[index - 1].name}”，再解锁这一项。`);
    }
    if (recovery) return offer('暂时不能学习', recovery);
    begin(studyStart(policy ? subject.name : undefined));
  }
  const detailOf = ({ state }: StudySubject) => {
    if (state === 'completed') return '已完成本阶段学习';
    if (state === 'ahead') return '完成前一项后解锁';
    return recovery?.message ?? '当前学习项 · 完成后自动进入下一项';
  };
  // The total is raised to at least 1 for both the percentage and the bar, so 0 of 0 gives 0%
  // instead of a division by zero; 3 of 8 gives 38%. The minus signs are taken out of the costs
  // because the label already calls them a cost.
  return (
    <>
      <View style={styles.stage}>
        <View style={styles.line}>
          <Text style={styles.title}>本阶段学习总进度</Text>
          <Text numberOfLines={1} style={styles.current}>{`当前：${current}`}</Text>
        </View>
        <Text style={styles.text}>{`${progress} · ${Math.round((done / Math.max(1, required)) * 100)}%`}</Text>
        <ProgressBar label="本阶段学习总进度" value={done} max={Math.max(1, required)} />
        <Text style={styles.text}>每完成一次学习都会累计到当前学历阶段；完成全部进度后进入下一阶段。</Text>
        {policy ? <Text style={styles.text}>{`本次消耗：${costsOf(policy).replaceAll('-', '')}`}</Text> : null}
      </View>
      {subjects.map((subject, index) => {
        // Only the current subject can be blocked by the pet's state. It then loses its play sign
        // and turns into a warning, but keeps its press, which offers the recovery.
        const blocked = subject.state === 'current' && recovery !== null;
        return (
          <CareRow
            key={subject.name}
            title={subject.name}
            detail={detailOf(subject)}
            warning={blocked}
            icon={SUBJECT_ICONS[subject.state]}
            sign={subject.state === 'current' && !blocked ? 'play-circle-outline' : undefined}
            highlighted={subject.state === 'current'}
            dimmed={readOnly || subject.state !== 'current' || blocked}
            onPress={off ? undefined : () => press(subject, index)}
          />
        );
      })}
      <EducationOutfitProgressCard pet={pet} catalog={catalog} readOnly={readOnly} rewardOnly onBeforeOpen={onClose} />
    </>
  );
}

const styles = createThemedStyles((colors) => ({
  stage: { gap: spacing.sm, padding: spacing.lg, borderRadius: radius.lg, backgroundColor: colors.brandTint },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  title: { flexGrow: 1, fontSize: font.body, fontWeight: font.w_bold, color: colors.ink },
  current: { flexShrink: 1, fontSize: font.small, fontWeight: font.w_semibold, color: colors.brand },
  text: { fontSize: font.small, lineHeight: 19, color: colors.inkSoft },
}));
