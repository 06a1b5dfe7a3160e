/*
 * Puts the schedule page together: a list of arrangements under a head of controls, and the sheets
 * that open over it. Books, events, the chosen day and the period all live in useSchedule, whose
 * result is handed down to the parts. The screen itself keeps only which sheet is open. Presses,
 * calendar files and requests from other pages all end in setSheet, so opening one sheet replaces
 * the one before it.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  DataState,
  EmptyState,
  GlassHeaderScreen,
  RoundButton,
  SectionHeader,
  spacing,
  useAppDialog,
  useAppTheme,
} from '@/components/ui';
import { TopList } from '@/components/ui/TopList';
import type { ScheduleKind, ScheduleOccurrence } from '@/contracts/schedule';
import { useStableCallback } from '@/core/react';
import { formFor, formOfEvent, formOfOccurrence, type ScheduleForm } from '@/schedule/scheduleForm';
import type { ScheduleImageImportCandidate, ScheduleImageImportPreview } from '@/schedule/scheduleImageImport';
import { BookManager } from './BookManager';
import { ImportPreview } from './ImportPreview';
import { OccurrenceCard } from './OccurrenceCard';
import { OccurrenceDetail } from './OccurrenceDetail';
import { type ScheduleEntry, ScheduleFormSheet } from './ScheduleFormSheet';
import { QuickCreate, ScheduleFigures, ScheduleHero, ScheduleRange } from './ScheduleHead';
import { ScheduleMonth } from './ScheduleMonth';
import { useCalendarFiles } from './useCalendarFiles';
import { useSchedule } from './useSchedule';
import { morningOf, useScheduleRequests } from './useScheduleRequests';

/** At most one sheet is open. */
type Sheet =
  | ({ name: 'form' } & ScheduleEntry)
  | { name: 'detail'; occurrence: ScheduleOccurrence }
  | { name: 'books' }
  | { name: 'preview'; preview: ScheduleImageImportPreview };

/**
 * Outside the component, so the list gets the same function on each render.
 */
const keyOf = ({ occurrenceId }: ScheduleOccurrence) => occurrenceId;

/** Courses, shifts and whatever else has its hour. */
export function ScheduleScreen() {
  useAppTheme();
  const navigation = useNavigation();
  const dialog = useAppDialog();
  const schedule = useSchedule(dialog);
  const { books, events, view, selectedDay, occurrences, byDay } = schedule;
  // A single slot rather than a flag per sheet, so two sheets cannot be open at once.
  const [sheet, setSheet] = useState<Sheet | null>(null);
  const close = () => setSheet(null);

  // The entry's fields lie beside the name, which lets the sheet value itself be passed on as the
  // form's entry below.
  const openForm = (entry: ScheduleEntry) => setSheet({ name: 'form', ...entry });
  // Later spreads win: texts from another page replace the defaults of the kind, and what they
  // leave out stays. The form starts on the morning of the selected day unless another day is
  // given.
  const create = (kind: ScheduleKind, day = selectedDay, texts: Partial<ScheduleForm> = {}) =>
    openForm({ form: { ...formFor(kind, books, morningOf(day)), ...texts } });
  // Keeps its identity over renders, so the cards are not given a new onPress each time.
  const openDetail = useStableCallback((occurrence: ScheduleOccurrence) => setSheet({ name: 'detail', occurrence }));

  // The result is a form to be checked, not a saved event. Repeating is turned off whatever the
  // kind's default, as the picture gave a single start and end, and the note keeps the recognised
  // text for comparison.
  function openCandidate({ title, startAt, endAt, sourceText }: ScheduleImageImportCandidate, kind: ScheduleKind) {
    const note = `截图视觉识别待核对：${sourceText}`;
    openForm({ form: { ...formFor(kind, books, startAt), title, startAt, endAt, note, repeatMode: 'none' } });
  }
  // With once set, the form is filled from this one time and the occurrence goes along; otherwise
  // it is filled from the whole event. If the event is not among the loaded ones, nothing opens.
  function openEvent(occurrence: ScheduleOccurrence, once: boolean) {
    const event = events.find(({ id }) => id === occurrence.eventId);
    if (!event) return;
    openForm(
      once
        ? { form: formOfOccurrence(occurrence, books), event, once: occurrence }
        : { form: formOfEvent(event), event },
    );
  }

  const files = useCalendarFiles(schedule, dialog, (preview) => setSheet({ name: 'preview', preview }));
  // An openDetail request without an occurrence closes whatever sheet is open.
  useScheduleRequests(schedule, {
    create,
    openDetail: (occurrence) => (occurrence ? openDetail(occurrence) : close()),
  });

  // Loading and empty must stay apart. While occurrences is missing, rows is missing too and the
  // list shows the loading or failed state; once loaded, a day without an entry becomes an empty
  // list and gets the empty text.
  const rows = view === 'month' ? occurrences && (byDay.get(selectedDay) ?? []) : occurrences;
  const [, month, day] = selectedDay.split('-');
  // Creating is disabled until there is a book. The wrapper around create passes on the kind
  // alone, so the day falls back to the selected one.
  const header = (
    <View style={styles.head}>
      <ScheduleHero busy={schedule.refreshing || files.recognising} onRefresh={schedule.refresh} />
      <QuickCreate
        hasAny={(schedule.agenda.data?.stats.total ?? 0) > 0}
        disabled={books.length === 0}
        onCreate={(kind) => create(kind)}
        onOpenFiles={files.openMenu}
      />
      <ScheduleRange schedule={schedule} onManage={() => setSheet({ name: 'books' })} />
      {view === 'month' ? (
        <ScheduleMonth
          cursor={schedule.cursor}
          selectedDay={selectedDay}
          byDay={byDay}
          onSelect={schedule.setSelectedDay}
        />
      ) : null}
      <ScheduleFigures schedule={schedule} />
      <SectionHeader
        title={view === 'month' ? `${month}月${day}日安排` : '这段时间的安排'}
        subtitle={rows?.length === 0 ? '还没有安排，给今天留下一点确定感吧。' : '点开可改期、停课、换班或联动学习工具'}
      />
    </View>
  );

  // The sheets stay mounted and get null or false while another one, or none, is open. That leaves
  // each of them able to finish closing with its last content. A candidate chosen in the preview
  // moves the slot straight on to the form.
  return (
    <GlassHeaderScreen
      title="珀珀日程"
      onBack={navigation.goBack}
      right={<RoundButton label="导入或导出日程" icon="swap-vertical-outline" onPress={files.openMenu} />}
    >
      <TopList
        data={rows}
        keyExtractor={keyOf}
        renderItem={({ item }) => <OccurrenceCard occurrence={item} onPress={openDetail} />}
        gap={spacing.sm}
        header={header}
        empty={
          rows ? (
            <EmptyState
              icon="calendar-outline"
              title="这段时间还没有安排"
              hint="课程、排班和生活日程都可以从下面快速新建。"
            />
          ) : (
            <DataState page={schedule.agenda} loading="正在整理日程…" failed="日程加载失败" />
          )
        }
      />
      <ScheduleFormSheet
        entry={sheet?.name === 'form' ? sheet : null}
        schedule={schedule}
        dialog={dialog}
        onClose={close}
      />
      <OccurrenceDetail
        occurrence={sheet?.name === 'detail' ? sheet.occurrence : null}
        schedule={schedule}
        dialog={dialog}
        onEdit={openEvent}
        onClose={close}
      />
      <BookManager visible={sheet?.name === 'books'} schedule={schedule} dialog={dialog} onClose={close} />
      <ImportPreview
        preview={sheet?.name === 'preview' ? sheet.preview : null}
        onChoose={openCandidate}
        onCreate={() => create('course')}
        onClose={close}
      />
      {dialog.dialog}
    </GlassHeaderScreen>
  );
}

const styles = StyleSheet.create({ head: { gap: spacing.md } });
