/*
 * Exports the schedule as a calendar file, imports one, and reads a screenshot into a preview. The
 * menu returned at the end is the way into all three. An import goes through the schedule's
 * change, which reports its failures, while export and recognition catch and report their own. A
 * screenshot writes nothing to the schedule: its result goes to showPreview, and from there the
 * caller decides.
 */
import { aiFailureText } from '@/ai/aiFeature';
import { recognizeSelectedImages } from '@/ai/imageRecognition';
import { api } from '@/api';
import { chooseImageRecognitionPlan } from '@/components/imageRecognitionChoice';
import { type AppDialogApi, userFacingErrorMessage } from '@/components/ui';
import type { ScheduleIcsImportResult } from '@/contracts/schedule';
import { useGeneration } from '@/core/generation';
import { useBusyAction } from '@/core/react';
import { documentPicker } from '@/native/documentPicker';
import { files } from '@/native/files';
import { imagePicker } from '@/native/imagePicker';
import { shareSheet } from '@/native/shareSheet';
import { userFolder } from '@/native/userFolder';
import { CALENDAR_TYPE, writeCalendarFile } from '@/schedule/calendarFile';
import { buildScheduleImageImportPreview, type ScheduleImageImportPreview } from '@/schedule/scheduleImageImport';
import { useAuth } from '@/session/authContext';
import { ALL_BOOKS, type Schedule, useRequestNames } from './useSchedule';
import { morningOf } from './useScheduleRequests';

/** What the document picker knows such files by. */
const TYPES = [CALENDAR_TYPE, 'application/ics', 'application/octet-stream'];

/** The schedule's ways in and out: calendar files, and pictures of a timetable. */
export function useCalendarFiles(
  schedule: Schedule,
  { showDialog, showNotice }: AppDialogApi,
  showPreview: (preview: ScheduleImageImportPreview) => void,
) {
  const { token, accountId } = useAuth();
  const { bookFilter, selectedDay, change } = schedule;
  // Undefined stands for all books. The same filter decides what is exported and where an import
  // goes.
  const bookId = bookFilter === ALL_BOOKS ? undefined : bookFilter;
  const requests = useRequestNames('schedule-import');
  const exporting = useBusyAction();
  const recognising = useBusyAction();
  const visits = useGeneration(token);

  // The text is fetched once and used for either way out. Where sharing is available the function
  // ends there; otherwise the user picks a folder, and backing out of that ends it without a
  // notice. The success notice belongs to the folder alone.
  const exportIcs = () =>
    exporting.run(async () => {
      if (!token) return;
      try {
        const text = await api.exportScheduleIcs(token, bookId);
        const { uri, name } = await writeCalendarFile(text);
        if (await shareSheet.available()) {
          await shareSheet.share(uri, { mimeType: CALENDAR_TYPE, dialogTitle: '导出珀珀日程' });
          return;
        }
        const folder = await userFolder.pick();
        if (!folder) return;
        // The document has to be created first, as its address is what the text is then written
        // to.
        await files.write(await userFolder.createDocument(folder, name, CALENDAR_TYPE), text);
        showNotice({ title: '已生成日历文件', tone: 'success', message: `“${name}”已保存到你选择的文件夹。` });
      } catch (error) {
        const message = userFacingErrorMessage(error, '请稍后再试。');
        showNotice({ title: '导出失败', tone: 'danger', message });
      }
    });

  async function importIcs() {
    if (!token) return;
    let result: ScheduleIcsImportResult | undefined;
    const told = { title: '导入失败', fallback: '请确认文件是有效的 .ics 日历。' };
    const [file] = await documentPicker.pick({ types: TYPES });
    if (!file) return;
    // The accepted types include application/octet-stream, which fits nearly any file, so the name
    // has to decide.
    if (!file.name.toLowerCase().endsWith('.ics')) {
      showNotice({ title: '文件格式不支持', tone: 'warning', message: '请选择 .ics 日历文件。' });
      return;
    }
    // Picking and checking happen before this, so a cancelled or unsuitable file never starts a
    // change.
    await change(async (asker) => {
      // Bytes that are not valid UTF-8 decode to U+FFFD. One such character means that the text
      // has lost something, so the file is read again as base64 and sent whole.
      const text = await files.readText(file.uri);
      // The server also reads what is not in UTF-8.
      const content = text.includes('\ufffd') ? { contentBase64: await files.readBase64(file.uri) } : { content: text };
      // Content and book together name the request. If the call throws, done() is not reached, so
      // the name is not given up for an import that may have to be repeated.
      result = await api.importScheduleIcs(asker, requests.named({ ...content, bookId }));
      requests.done();
    }, told);
    // Still unset when the change failed, which has been reported by then.
    if (!result) return;
    // With 12 imported, 3 skipped and 2 warnings, the notice gives the first two numbers and adds
    // a paragraph about the 2; without warnings the paragraph is left out.
    const { imported, skipped, warnings } = result;
    const more = warnings.length > 0 ? `\n\n另有 ${warnings.length} 条提示，可在导入后的日程中核对。` : '';
    showNotice({
      title: '导入完成',
      tone: 'success',
      message: `已导入 ${imported} 项，跳过 ${skipped} 项重复安排。${more}`,
    });
  }

  async function readScreenshot(isCurrent: () => boolean) {
    const [image] = await imagePicker.fromLibrary();
    // Plan is undefined both without a picture and when no plan was chosen, so one check covers
    // both. The busy state begins only after these questions.
    const plan = image && (await chooseImageRecognitionPlan('schedule', showDialog));
    if (!plan) return;
    const request = { plan, uris: [image.uri], token, userId: accountId, imageConsent: true };
    await recognising.run(async () => {
      const { text } = await recognizeSelectedImages(request);
      // Recognition takes time. A result that is no longer current is dropped instead of opening a
      // sheet over something newer. The selected day's morning gives the preview its reference
      // date.
      if (isCurrent()) showPreview(buildScheduleImageImportPreview(text, morningOf(selectedDay)));
    });
  }

  async function importScreenshotPreview() {
    // Taken before the picker opens, and shared by the result and the failure notice, so an
    // outdated attempt stays silent either way.
    const isCurrent = visits.next();
    try {
      await readScreenshot(isCurrent);
    } catch (error) {
      const message = aiFailureText(error, '请换一张更清晰的截图再试。');
      // An empty message means that there is nothing to tell.
      if (message && isCurrent()) showNotice({ title: '图片识别失败', tone: 'danger', message });
    }
  }

  return {
    recognising: recognising.busy,
    openMenu: () =>
      showDialog({
        title: '导入或导出日程',
        message:
          '.ics 是系统日历、学校课表和排班软件通用的日历交换文件。可以导入已有安排，也可以导出备份；截图识别只生成待确认预览。所有导入内容仅写入你的私有日程。',
        layout: 'list',
        actions: [
          { label: '截图识别（预览）', icon: 'scan-outline', onPress: () => void importScreenshotPreview() },
          { label: '导入 .ics', icon: 'download-outline', onPress: () => void importIcs() },
          { label: '导出 .ics', icon: 'share-outline', onPress: () => void exportIcs() },
          { label: '取消', cancel: true },
        ],
      }),
  };
}
