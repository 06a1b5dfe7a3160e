/*
 * Holds the source text of a new pack and fills it in three ways: typing, image recognition or a
 * document import. The picked routes end in `take`, which stores the inspected text, its origin
 * and a title together; typed text gets there through `inspect`. The actions run through
 * `attempt`, which supplies the token, clears the old error and hands over a check for whether the
 * result is still wanted. Typing calls `edits.bump`, so results check `isCurrent` after their
 * waits and before they touch the state.
 */
import { useState } from 'react';
import { aiFailureText } from '@/ai/aiFeature';
import { recognizeSelectedImages } from '@/ai/imageRecognition';
import { api } from '@/api';
import { userFacingErrorMessage } from '@/api/userFacingError';
import { chooseImageRecognitionPlan } from '@/components/imageRecognitionChoice';
import type { AppDialogApi } from '@/components/ui';
import { useMaterialDocumentImport } from '@/components/useMaterialDocumentImport';
import type { PackSource, PersonalStudyPackInspection } from '@/contracts/studyPacks';
import { useGeneration } from '@/core/generation';
import { useBusyAction } from '@/core/react';
import { imagePicker } from '@/native/imagePicker';
import { useAuth } from '@/session/authContext';

const MOST_IMAGES = 6;
const LARGEST_IMAGE = 5 * 1024 * 1024;
/**
 * The total can be reached before the count: four images of 5 MB just fit, a fifth does not,
 * although six are allowed.
 */
const LARGEST_IMAGES = 20 * 1024 * 1024;
const FAILED = '操作没有完成，请稍后重试。';

type Source = { text: string; sourceType: PackSource; sourceName: string };
const PASTED: Source = { text: '', sourceType: 'paste', sourceName: '粘贴内容' };

/** The material of a new pack: typed, seen or read, and then looked through for what names somebody. */
export function usePackSource({ showDialog, showNotice }: AppDialogApi) {
  const { token, accountId } = useAuth();
  const material = useMaterialDocumentImport(token, accountId, showDialog);
  const { busy, run } = useBusyAction();
  const [source, setSource] = useState(PASTED);
  const [inspection, setInspection] = useState<PersonalStudyPackInspection | null>(null);
  const [title, setTitle] = useState('');
  const [error, setError] = useState<string | null>(null);
  /** What comes late does not replace what was typed meanwhile. */
  const edits = useGeneration(token);

  // The inspection belonged to the former text, so it is dropped with the first change. The source
  // type and name stay as they were.
  function write(text: string) {
    edits.bump();
    setSource({ ...source, text });
    setInspection(null);
    setError(null);
  }

  // Text and inspection are set together so that they describe the same content. A title the user
  // has entered is kept, trimmed; `name` is used when the title is blank.
  function take(inspected: PersonalStudyPackInspection, from: Omit<Source, 'text'>, name: string) {
    setSource({ ...from, text: inspected.text });
    setInspection(inspected);
    setTitle((held) => held.trim() || name);
  }

  const attempt = (work: (own: string, isCurrent: () => boolean) => Promise<void>) =>
    run(async () => {
      if (!token) return;
      // Taken before the work starts, so that typing during any of the later waits makes this run
      // outdated.
      const isCurrent = edits.next();
      setError(null);
      try {
        await work(token, isCurrent);
      } catch (failure) {
        const text = aiFailureText(failure, FAILED);
        // A failure of an outdated run is dropped silently, as is one for which `aiFailureText`
        // gives no text.
        if (isCurrent() && text) setError(userFacingErrorMessage(text, FAILED));
      }
    });

  // Passes on the present origin, so inspecting edited image text keeps it marked as an image
  // source. The empty name leaves a blank title blank.
  const inspect = () =>
    attempt(async (own, isCurrent) => {
      const inspected = await api.inspectPersonalStudyPackText(own, source.text);
      if (isCurrent()) take(inspected, source, '');
    });

  const pickImages = () =>
    attempt(async (own, isCurrent) => {
      if (!accountId) return;
      // The slice holds the limit even if the picker returns more than it was asked for.
      const images = (await imagePicker.fromLibrary({ limit: MOST_IMAGES, quality: 0.9 })).slice(0, MOST_IMAGES);
      if (images.length === 0) return;
      const total = images.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0);
      if (total > LARGEST_IMAGES || images.some(({ sizeBytes }) => sizeBytes > LARGEST_IMAGE)) {
        const message = '每张不能超过 5MB，最多 6 张，总计不能超过 20MB。';
        return showNotice({ title: '图片太大', tone: 'warning', message });
      }
      // The sizes are checked before this question, so the user is not asked to choose a plan for
      // images that will be refused. No plan ends the run without an error.
      const plan = await chooseImageRecognitionPlan('study_material', showDialog);
      if (!plan) return;
      const uris = images.map(({ uri }) => uri);
      const { text } = await recognizeSelectedImages({ plan, uris, token: own, userId: accountId, imageConsent: true });
      const inspected = await api.inspectPersonalStudyPackText(own, text);
      if (!isCurrent()) return;
      // There is at least one image at this point, since an empty choice returned earlier. Several
      // images are named by their number, a single one by its file name.
      const [{ fileName }] = images;
      const sourceName = images.length > 1 ? `${images.length} 张图片` : fileName || '图片资料';
      take(inspected, { sourceType: 'image', sourceName }, '图片学习资料');
    });

  const pickDocument = () =>
    attempt(async (own, isCurrent) => {
      const file = await material.pickDocument();
      if (!file) return;
      // Takes what follows the last dot, in lower case: "Notes.v2.PDF" gives "pdf". A name without
      // an ending gives undefined and meets the same notice as an unsupported type.
      const ending = /\.([^.]+)$/.exec(file.name)?.[1].toLowerCase();
      if (ending !== 'txt' && ending !== 'docx' && ending !== 'pdf') {
        const message = '请选择 TXT、DOCX 或PDF。扫描页会逐页交给视觉模型。';
        return showNotice({ title: '暂不支持', tone: 'warning', message });
      }
      const result = await material.importFile(own, file);
      if (!result || !isCurrent()) return;
      // The type reported by the import wins over the file's ending, which serves as the fallback.
      const from = { sourceType: result.sourceType ?? ending, sourceName: file.name };
      // Removes the last ending alone, so "notes.v2.pdf" suggests the title "notes.v2".
      take(result, from, file.name.replace(/\.[^.]+$/, ''));
    });

  return {
    ...source,
    write,
    // Goes back to the pasted origin while keeping the present text.
    paste: () => setSource({ ...PASTED, text: source.text }),
    inspection,
    title,
    setTitle,
    error,
    setError,
    busy,
    inspect: () => void inspect(),
    pickImages: () => void pickImages(),
    pickDocument: () => void pickDocument(),
  };
}
