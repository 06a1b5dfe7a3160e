import { colors, type IconName } from '@/components/ui';
import type { ScheduleKind } from '@/contracts/schedule';

type Kind = { kind: ScheduleKind; label: string; icon: IconName; color: string };

/** In the order in which they are offered. What is custom wears the theme that the schedule was first opened in. */
export const KINDS: readonly Kind[] = [
  { kind: 'course', label: '课程表', icon: 'school-outline', color: '#4F7CAC' },
  { kind: 'shift', label: '排班表', icon: 'briefcase-outline', color: '#9B6B43' },
  { kind: 'custom', label: '自定义', icon: 'calendar-outline', color: colors.brand },
];

export const lookOf = (kind: ScheduleKind): Kind => KINDS.find((each) => each.kind === kind) ?? KINDS[2];

/** A colour as the ground behind itself. */
export const tintOf = (color: string) => `${color}1f`;
