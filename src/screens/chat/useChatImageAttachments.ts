/*
 * Brings pictures from the library or camera into the chat draft and, on sending, compresses them,
 * has them looked at and passes the description on as message text. Picking and sending both go
 * through the AI entry check and then confirmVision, which remembers consent per recognition plan.
 * `looking` keeps other picking and sending out while a question runs, and `phase` tells the
 * screen how far it is. The chat session can change during a wait, so draft.isCurrent() is asked
 * again before results are used.
 */
import { useEffect, useRef, useState } from 'react';
import { useAiEntry } from '@/ai/aiEntries';
import { describeByokError } from '@/ai/byokTransport';
import {
  compressChatVisionImage,
  currentImageRecognitionPlan,
  ImageRecognitionError,
  isImageRecognitionInterceptedError,
  requestPreparedImageVision,
} from '@/ai/imageRecognition';
import {
  type ImageRecognitionPlan,
  type ImageRecognitionPurpose,
  imageRecognitionDisclosure,
  imageRecognitionPlanKey,
} from '@/ai/imageRecognitionPlan';
import { startLocalDiagnosticAction } from '@/api/diagnostics';
import { userFacingErrorMessage } from '@/api/userFacingError';
import {
  buildChatVisionContextMessage,
  buildChatVisionConversation,
  CHAT_VISION_MAX_IMAGES,
  isChatVisionTranscriptionQuestion,
  normalizeChatVisionQuestion,
} from '@/chat/chatVisionDraft';
import type { ChatDraftImage } from '@/chat/draft';
import { runAiEntry, useAiEntryHandlers } from '@/components/aiEntryDialogs';
import { imagePicker } from '@/native/imagePicker';
import { keyboard } from '@/native/keyboard';
import { keyValue } from '@/native/keyValue';
import { links } from '@/native/links';
import { CHAT_VISION_CONSENT_KEY } from './chatScreenShared';
import type { ChatRoom } from './useChatRoom';
import type { SendMessage } from './useChatSend';

/**
 * 12 × 1024 × 1024 = 12,582,912 bytes. A file of exactly this size is still accepted.
 */
const LARGEST_FILE = 12 * 1024 * 1024;
const LONGEST_QUESTION = 200;
const LONGEST_DESCRIPTION = 3_000;
const SHEET_CLOSES_MS = 120;
const FOCUS_AFTER_PICKING_MS = 180;

const LOCAL_COPIES =
  '选图后会先进入聊天草稿，点发送才会识别。近期已发送的压缩图片会缓存在这台设备，方便重启后回看，不另行云同步；退出登录、删除对应聊天或清理应用数据后会清除，较旧图片也会随缓存上限回收。';

/** What the pictures are going through, for the line beside the waiting dots. */
export type VisionPhase = 'preparing' | 'reading' | 'sending' | null;

/** Pictures in the chat: chosen into the draft, and sent as one question once somebody has looked at them. */
export function useChatImageAttachments(room: ChatRoom, focusComposer: () => void, sendMessage: SendMessage) {
  const { token, accountId, draft, dialog, working } = room;
  const visionEntry = useAiEntry('chat_image_vision');
  const handlers = useAiEntryHandlers(dialog.showDialog);
  const [attachmentSheetOpen, setAttachmentSheetOpen] = useState(false);
  const [phase, setPhase] = useState<VisionPhase>(null);
  // A ref, because a second tap must see the change at once; a state value would stay old until
  // the next render.
  const looking = useRef(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  // There is one timer for all delayed work, so a new call cancels the one still waiting. For
  // example, closing the sheet to run an action drops a composer focus scheduled just before. The
  // action is also dropped if the draft is no longer current when the time is up.
  function later(ms: number, act: () => void) {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => {
      if (draft.isCurrent()) act();
    }, ms);
  }

  /** Asks where the pictures may go, once for each place. */
  async function confirmVision(purpose: ImageRecognitionPurpose): Promise<ImageRecognitionPlan | null> {
    const plan = currentImageRecognitionPlan(purpose);
    if (plan.kind === 'blocked') {
      dialog.showNotice({ title: '暂时不能看图', tone: 'warning', message: plan.message });
      return null;
    }
    // The plan is part of the key, so a yes given for one plan does not cover another with a
    // different plan key.
    const key = `${CHAT_VISION_CONSENT_KEY}:recognition-v3-local-history:${imageRecognitionPlanKey(plan)}`;
    // A failed read counts as no consent and leads to the question being asked.
    if ((await keyValue.get(key).catch(() => null)) === '1') return plan;
    const agreed = await dialog.confirmDialog({
      title: '让珀珀看你选择的图片？',
      icon: 'image-outline',
      message: imageRecognitionDisclosure(plan) + LOCAL_COPIES,
      confirmLabel: '知道了',
    });
    if (!agreed) return null;
    // If storing the yes fails, this request still goes ahead, and the question comes up again
    // next time.
    await keyValue.set(key, '1').catch(() => undefined);
    return plan;
  }

  async function mayUseCamera(): Promise<boolean> {
    const held = await imagePicker.cameraPermission();
    // The system prompt is requested only when permission is not already held.
    const { granted, canAskAgain } = held.granted ? held : await imagePicker.requestCameraPermission();
    if (granted) return true;
    // While the system still allows asking, a notice is enough, since the next tap can prompt
    // again. Otherwise only the system settings can grant it.
    if (canAskAgain) {
      dialog.showNotice({
        title: '还没有相机权限',
        tone: 'warning',
        message: '需要相机权限才能拍摄图片；澄屿只会在你主动点“拍摄”时使用相机。',
      });
      return false;
    }
    const opens = await dialog.confirmDialog({
      title: '需要相机权限',
      icon: 'camera-outline',
      message: '相机权限已被系统关闭。打开系统设置允许澄屿使用相机后，就可以直接拍摄图片。',
      confirmLabel: '打开设置',
      cancelLabel: '暂不',
    });
    if (opens) await links.openAppSettings().catch(() => undefined);
    // False even after the settings were opened: the user comes back and taps again, and the
    // permission is then read afresh.
    return false;
  }

  async function pick(source: 'library' | 'camera', limit: number) {
    if (source === 'library') return imagePicker.fromLibrary({ limit });
    // The permission dialogs may have taken a while, so the camera opens only if the same draft is
    // still there. An empty list means nothing was picked, and the caller ends quietly.
    return (await mayUseCamera()) && draft.isCurrent() ? imagePicker.fromCamera() : [];
  }

  async function pickImageForVision(source: 'library' | 'camera') {
    if (!draft.isCurrent() || !runAiEntry(visionEntry, handlers) || looking.current || !token) return;
    // Picking asks for the 'describe' plan. Sending may ask once more if the question turns out to
    // be a transcription with a different plan key.
    if (!(await confirmVision('describe')) || !draft.isCurrent()) return;
    const free = CHAT_VISION_MAX_IMAGES - draft.access.read().images.length;
    if (free <= 0) {
      const message = `一次最多带 ${CHAT_VISION_MAX_IMAGES} 张图片提问，先发出去或移除几张再加。`;
      return dialog.showNotice({ title: '图片已经满了', tone: 'warning', message });
    }
    try {
      // The slice holds the result to the free places whatever the picker returns; the camera is
      // not given a limit at all.
      const picked = (await pick(source, free)).slice(0, free);
      if (!draft.isCurrent() || picked.length === 0) return;
      // Written as "not larger" on purpose: a missing size compares as false, so a picture of
      // unknown size is let in, where `sizeBytes <= LARGEST_FILE` would refuse it.
      const fitting = picked.filter(({ sizeBytes }) => !(sizeBytes > LARGEST_FILE));
      const refused = picked.length - fitting.length;
      // With 3 picked and 1 too large, the notice says 1 was left out and 2 were added. With none
      // fitting, the sheet stays open for another try.
      if (refused > 0) {
        const message =
          fitting.length > 0
            ? `${refused} 张超过 12 MB 没有加入，其余 ${fitting.length} 张已经加进来了。`
            : '这张图片超过 12 MB，请先压缩或换一张再试。';
        dialog.showNotice({ title: '有图片太大了', tone: 'warning', message });
      }
      if (fitting.length === 0) return;
      draft.setImages((held) => [...held, ...fitting.map(({ uri }) => ({ uri, source }))]);
      setAttachmentSheetOpen(false);
      later(FOCUS_AFTER_PICKING_MS, focusComposer);
    } catch (error) {
      if (!draft.isCurrent()) return;
      const title = source === 'camera' ? '没能打开相机' : '没能打开相册';
      const message = userFacingErrorMessage(error, '系统选择器没有成功打开，请稍后重试。');
      dialog.showNotice({ title, tone: 'warning', message });
    }
  }

  // Throws instead of returning, so one call ends the whole preparation from any depth. It is also
  // handed to the vision request as its own check.
  function requireCurrent() {
    if (!draft.isCurrent()) throw new Error('chat_session_changed');
  }

  /** Makes the pictures small enough, has them looked at, and gives the question with what was seen. */
  async function prepare(plan: ImageRecognitionPlan, question: string, images: readonly ChatDraftImage[]) {
    // Earlier conversation goes along only for describing; a transcription is asked without it.
    const conversation = plan.purpose === 'describe' ? buildChatVisionConversation(room.messages) : undefined;
    // `step` holds the diagnostic action now open and is replaced between the stages, so the catch
    // below closes the stage that failed.
    let step = startLocalDiagnosticAction('image_prepare');
    try {
      const small: Awaited<ReturnType<typeof compressChatVisionImage>>[] = [];
      // One picture after another, with a check after each, so a changed session stops the work
      // before the next compression.
      for (const { uri } of images) {
        small.push(await compressChatVisionImage(uri));
        requireCurrent();
      }
      step.finish('success');
      step = startLocalDiagnosticAction('image_vision');
      setPhase('reading');
      const answer = await requestPreparedImageVision({
        plan,
        images: small.map(({ base64 }) => `data:image/jpeg;base64,${base64}`),
        question,
        token,
        userId: accountId,
        imageConsent: true,
        conversation,
        assertCurrent: requireCurrent,
      });
      requireCurrent();
      const text = answer.text?.trim();
      if (!text) throw new Error('empty_vision_result');
      // Too long a description is refused whole rather than cut: 3,000 characters pass, 3,001
      // throw. The ImageRecognitionError type matters, because failureText shows its message as it
      // stands.
      if (text.length > LONGEST_DESCRIPTION) {
        throw new ImageRecognitionError(
          '这次图片内容较多，未能完整放入一条回复。图片和问题仍在草稿里，请减少图片或裁切重点后重试。',
        );
      }
      step.finish('success');
      setPhase('sending');
      // `small` was filled in the order of `images`, so the same index means the same picture, and
      // an empty compressed uri falls back to the chosen one.
      return {
        content: buildChatVisionContextMessage(question, text),
        imageUris: small.map(({ uri }, index) => uri || images[index].uri),
      };
    } catch (error) {
      step.finish(isImageRecognitionInterceptedError(error) ? 'blocked' : 'error');
      throw error;
    }
  }

  // The order counts. Crisis and consent errors are recognised by a part of their name and come
  // first, so that no general text hides them. Then follow the recognition's own messages, the
  // wording for a user's own key, and a general sentence.
  const failureText = (plan: ImageRecognitionPlan) => (error: unknown) => {
    const name = error instanceof Error ? error.name : '';
    if (name.includes('Crisis')) return '请先查看已显示的求助提示；如有立即危险，请拨打120或110。';
    if (name.includes('Consent')) return '请先完成AI使用授权，再重新发送图片。';
    if (error instanceof ImageRecognitionError) return error.message;
    if (plan.kind === 'vision' && plan.engine === 'byok') return describeByokError(error);
    return userFacingErrorMessage(error, '这次图片未能读取，请重新发送或裁切重点后重试。');
  };

  /** One question about the draft's pictures, or about those of an earlier question. */
  async function sendChatImageDraft(text: string, given: ChatDraftImage[] | undefined, onQueued: () => void) {
    // Pictures handed in take precedence over the draft's, which is how an earlier question is
    // asked again.
    const images = given ?? draft.access.read().images;
    if (!draft.isCurrent() || images.length === 0 || looking.current || working.current) return false;
    if (!runAiEntry(visionEntry, handlers)) return false;
    // The limit applies to trimmed text, so 200 characters with spaces around them still pass.
    // Returning here leaves the draft as it was.
    if (text.trim().length > LONGEST_QUESTION) {
      const message = '请把图片问题缩短到 200 字以内再发送。图片和原文字都保留在草稿里。';
      dialog.showNotice({ title: '图片问题较长', tone: 'warning', message });
      return false;
    }
    const plan = await confirmVision(isChatVisionTranscriptionQuestion(text) ? 'transcribe' : 'describe');
    if (!plan || !draft.isCurrent()) return false;
    const question = normalizeChatVisionQuestion(text);
    looking.current = true;
    setPhase('preparing');
    try {
      // The text given here is only a placeholder saying the pictures are being processed. The
      // content with the real description, and the uris of the compressed pictures, come from
      // `prepare`.
      return await sendMessage(buildChatVisionContextMessage(question, '图片正在处理，尚未得到观察结果。'), {
        imageUris: images.map(({ uri }) => uri),
        onQueued,
        prepare: () => prepare(plan, question, images),
        prepareErrorMessage: failureText(plan),
      });
    } finally {
      // The lock is released whatever happened, even for a session that is gone; the phase is
      // reset only for the current one.
      looking.current = false;
      if (draft.isCurrent()) setPhase(null);
    }
  }

  return {
    attachmentSheetOpen,
    setAttachmentSheetOpen,
    phase,
    openComposerAddMenu() {
      keyboard.dismiss();
      setAttachmentSheetOpen((open) => !open);
    },
    closeAttachmentSheetAndRun(action: () => void) {
      setAttachmentSheetOpen(false);
      later(SHEET_CLOSES_MS, action);
    },
    pickImageForVision: (source: 'library' | 'camera') => void pickImageForVision(source),
    sendChatImageDraft,
  };
}
