/*
 * Takes the user from choosing files, through upload and checking, to candidates that can be kept
 * or dropped. The panel holds the way of processing and the files, and derives from the files
 * which models are needed; `ImportRun` probes what the server can do, joins that with consent and
 * model state, and drives the import hook. The phase of that hook decides what is on screen:
 * buttons and progress before the end, candidates after it. The remaining components only draw
 * what they are given, apart from the transcript that is unfolded.
 */
import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { ActivityIndicator, Text, View } from 'react-native';
import {
  Button,
  Card,
  createThemedStyles,
  ErrorLine,
  font,
  Icon,
  type IconName,
  iconSize,
  RadioRow,
  RoundButton,
  spacing,
  TextLink,
  useAppDialog,
  useAppTheme,
} from '@/components/ui';
import type { ImportIntent, ImportProcessing, StudyContentImportFile } from '@/contracts/studyImport';
import { useGeneration } from '@/core/generation';
import { useBusyAction } from '@/core/react';
import { useAuth } from '@/session/authContext';
import {
  probeStudyContentImportCapability,
  STUDY_CONTENT_IMPORT_DISPLAY_LIMITS,
  STUDY_CONTENT_IMPORT_REASON_COPY,
  type StudyContentImportCapability,
  unreachable,
} from '@/studyContent/importCapability';
import type { StagedStudyImportPdfTranscript } from '@/studyContent/importFiles';
import { ImportCandidates } from './ImportCandidates';
import { ImportModelChoice } from './ImportModelChoice';
import { type ImportModels, useImportModels } from './useImportModels';
import { BUSY_PHASES, type StudyContentImport, useStudyContentImport } from './useStudyContentImport';

/**
 * Wording for each intent. The panel uses the first three texts at its top, and `Boundaries`
 * numbers the steps and joins them into one line.
 */
const ABOUT = {
  private: {
    eyebrow: '默认私有 · 先由你逐条复核',
    title: '只加入我的知识卡',
    text: '确认后的卡片只对当前账号可见，可编辑或删除；不会自动进入共创审核。',
    steps: ['本机预检', '等待上传', '待本人复核', '确认后仅自己可见'],
  },
  community: {
    eyebrow: '显式共创 · 不进入正式评分',
    title: '申请加入共创题库',
    text: '原文件不会直接进入公共池；候选需经过来源、隐私、结构、答案一致性和重复审核。',
    steps: ['本机预检', '等待上传', '待公共审核', '社区非正式候选'],
  },
} as const;

const MIB = 1024 * 1024;
const sizeText = ({ sizeBytes, pageCount }: StudyContentImportFile) => {
  // From 1 MiB on, one decimal: 1572864 bytes give '1.5 MiB'. Below that, whole KiB rounded up, so
  // 1500 bytes give '2 KiB' and a file of one byte doesn't read as zero.
  const size = sizeBytes >= MIB ? `${(sizeBytes / MIB).toFixed(1)} MiB` : `${Math.ceil(sizeBytes / 1024)} KiB`;
  // The page count is left out when it is absent or 0.
  return pageCount ? `${size} · ${pageCount} 页` : size;
};

/** Whether this kind of import can be made now; asked anew by `again`. */
function useCapability(intent: ImportIntent, processing: ImportProcessing) {
  const { token } = useAuth();
  // Until the first answer the capability counts as unreachable; `probing` starts as true, so the
  // user sees a check under way and not a failure.
  const [capability, setCapability] = useState<StudyContentImportCapability>(unreachable('unknown'));
  const [probing, setProbing] = useState(true);
  const [round, setRound] = useState(0);
  const rounds = useGeneration();
  // biome-ignore lint/correctness/useExhaustiveDependencies: `round` asks again
  useEffect(() => {
    // Without a token nothing is asked and both states stay as they are.
    if (!token) return;
    // Each run of the effect makes the earlier ones stale. If the user switches the way of
    // processing while a probe is out, its late answer is dropped at the check below and can't
    // overwrite the newer one.
    const isCurrent = rounds.next();
    setProbing(true);
    void probeStudyContentImportCapability({ token, intent, processing }).then((found) => {
      if (!isCurrent()) return;
      setCapability(found);
      setProbing(false);
    });
  }, [token, intent, processing, round, rounds]);
  // Raising `round` changes a dependency of the effect, which is all it is for; its value isn't
  // read.
  return { capability, probing, again: () => setRound((held) => held + 1) };
}

/** Turns files of one's own into cards or questions, each of them looked at before it counts. */
export function StudyContentImportPanel({ intent }: { intent: ImportIntent }) {
  useAppTheme();
  const [processing, setProcessing] = useState<ImportProcessing>('platform');
  // Held here and not in `ImportRun`, because the choice of models above it also depends on
  // whether an image is among the files.
  const [files, setFiles] = useState<readonly StudyContentImportFile[]>([]);
  const withImages = files.some(({ format }) => format === 'image');
  const models = useImportModels(withImages);
  const { eyebrow, title, text } = ABOUT[intent];
  // The files go with every press, even on the option already selected. A real change also gives
  // `ImportRun` a new `key`, which mounts it afresh: its probe, consent error and import flow
  // start over and nothing carries across from the other way of processing.
  const change = (next: ImportProcessing) => {
    setFiles([]);
    setProcessing(next);
  };
  // The first thing still to be done wins: a key first, then two different models.
  const ownKeyStatus = !models.configured
    ? '先去配置 AI 密钥'
    : models.ready
      ? '双模型已就绪 · 密钥只在本机'
      : '还需要两个不同模型';
  return (
    <View style={styles.panel}>
      <View style={styles.part}>
        <Text style={styles.hint}>{eyebrow}</Text>
        <Text accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
        <Text style={styles.hint}>{text}</Text>
      </View>
      <Card>
        <View role="radiogroup" aria-label="选择处理方式">
          <RadioRow
            title="由澄屿处理"
            subtitle="提取文字、整理候选，再逐条复核"
            selected={processing === 'platform'}
            onPress={() => change('platform')}
          />
          <RadioRow
            last
            title="使用自己的密钥"
            subtitle={ownKeyStatus}
            accessibilityLabel={`使用自己的 AI 密钥，${models.configured ? '本机已配置' : '尚未配置'}`}
            selected={processing === 'byok'}
            onPress={() => change('byok')}
          />
        </View>
        <KeyLink models={models} processing={processing} />
      </Card>
      {processing === 'byok' && models.configured ? (
        <ImportModelChoice models={models} withImages={withImages} />
      ) : null}
      <ImportRun
        key={processing}
        intent={intent}
        processing={processing}
        models={models}
        files={files}
        onFiles={setFiles}
      />
    </View>
  );
}

function KeyLink({ models, processing }: { models: ImportModels; processing: ImportProcessing }) {
  const navigation = useNavigation();
  // The link to the key page shows for both ways of processing as long as no key is configured.
  // Once one is, there is a link only with the user's own key, and it checks the models again.
  if (!models.configured) return <TextLink label="配置 AI 密钥" onPress={() => navigation.navigate('AI密钥')} />;
  if (processing !== 'byok') return null;
  return (
    <TextLink
      label={models.loading ? '正在核对模型…' : '重新核对模型'}
      disabled={models.loading}
      onPress={models.refresh}
    />
  );
}

/**
 * The stage name is also the React key of its row in `Boundaries`, so names must differ within a
 * list.
 */
type Stages = [stage: string, state: string][];

type RunProps = {
  intent: ImportIntent;
  processing: ImportProcessing;
  models: ImportModels;
  files: readonly StudyContentImportFile[];
  onFiles(files: StudyContentImportFile[]): void;
};

/**
 * Works out whether an import may start and shows the reason if it may not. Server capability, AI
 * authorisation, consent to public contribution, models and the current phase are separate
 * conditions, and all of them must hold before files can be chosen or sent.
 */
function ImportRun({ intent, processing, models, files, onFiles }: RunProps) {
  useAppTheme();
  const navigation = useNavigation();
  const dialog = useAppDialog();
  const session = useAuth();
  const consent = useBusyAction();
  const [consentError, setConsentError] = useState(false);
  const { capability, probing, again } = useCapability(intent, processing);
  // The hook gets the files and `onFiles` from the panel, so a change it makes comes back through
  // the props.
  const flow = useStudyContentImport({ intent, processing, models, files, onFiles, dialog });
  const { phase } = flow;
  const byok = processing === 'byok';
  // With the user's own key, upload and the completion step are enough. Platform processing needs
  // the worker, the review status and the candidate actions as well.
  const isOpen = byok
    ? capability.binaryUploadAvailable && capability.byokCompletionAvailable
    : capability.binaryUploadAvailable &&
      capability.workerAvailable &&
      capability.reviewStatusAvailable &&
      capability.candidateActionsAvailable;
  // Only a community import needs this separate consent; a private one counts as agreed.
  const agreed = intent === 'private' || session.publicContentContributionAuthorized;
  // Leaves out consent and authorisation on purpose of display: the icon and heading speak of the
  // processing route, while `mayChoose` adds the user's permissions.
  const isReady = capability.eligibility === 'ready_for_file' && isOpen && (!byok || models.ready);
  // 'reviewing' is named apart from `BUSY_PHASES`, here as in `Progress`. 'idle', 'failed' and
  // 'cancelled' therefore count as rest unless `BUSY_PHASES` lists them, so that a new attempt can
  // begin.
  const atRest = !BUSY_PHASES.includes(phase) && phase !== 'reviewing' && phase !== 'completed';
  // Governs both the choosing and the starting button. `flow.running` is tested besides the phase,
  // so the buttons are also closed while the hook is at work in a phase that counts as rest.
  const mayChoose = isReady && session.aiAuthorized && agreed && atRest && !flow.running;

  const agree = () =>
    consent.run(async () => {
      setConsentError(false);
      // A rejected request is treated like an answer of false, so both end in the error line below
      // the button. After a saved consent the capability is probed anew, since the earlier answer
      // was given without it.
      const saved = await session.setPublicContentContributionAuthorization(true).catch(() => false);
      if (saved) again();
      else setConsentError(true);
    });

  const open = (isThere: boolean) => (isThere ? '已接通' : '不可用');
  const stages: Stages = [
    ['授权与文件清单预检', probing ? '正在核对' : capability.metadataPreflightAvailable ? '已接通' : '不可达'],
    ['二进制文件上传', open(capability.binaryUploadAvailable)],
    ['平台提取与双重复核', open(capability.workerAvailable)],
    ['审核进度与批次结果', open(capability.reviewStatusAvailable)],
    ['候选复核与撤回', open(capability.candidateActionsAvailable)],
  ];
  // The last row exists only for the user's own key. It needs the server's completion step and a
  // ready pair of models, and has one wording for the lack of either.
  if (byok) {
    const isWhole = capability.byokCompletionAvailable && models.ready;
    stages.push(['BYOK 双模型完成链', isWhole ? '已接通' : '模型配置不足']);
  }

  // Gives the first reason that applies, so the order matters: a running probe, then authorisation
  // and consent, then the server, and the models last.
  function accessText(): string {
    if (probing) return '这里只发送空文件清单做只读预检，不创建会话。';
    if (!session.aiAuthorized) return '还需要 AI 服务授权；未授权时不会发送任何文件内容。';
    if (!agreed) return '真正提交共创前，需要单独确认公共内容共创授权。';
    // Platform processing always ends here, open or not, with the text for the reason the probe
    // gave. With the user's own key this line speaks only when the server side is closed;
    // otherwise the models decide.
    if (!byok || !isOpen) return STUDY_CONTENT_IMPORT_REASON_COPY[capability.reason];
    if (!models.configured) return '请先在 AI 密钥页配置并验证自己的密钥。';
    // Tested before `ready`, so a check under way is announced even if a pair was ready before it.
    if (models.loading) return '正在从模型厂商核对可用模型；完整密钥不会经过澄屿服务器。';
    if (models.ready) {
      return '两个独立模型已就绪；完整密钥只在本机使用，本次模型执行只向澄屿回传签名凭证与结构化结果。';
    }
    // Images need models that can see, so the advice depends on the chosen files and not only on
    // the models.
    return files.some(({ format }) => format === 'image')
      ? '图片导入需要两个不同的视觉模型。当前配置不足，请再配置一家带视觉模型的厂商。'
      : '导入必须由两个不同模型独立完成。当前只有一个合格模型，请再配置第二家厂商或返回密钥页刷新模型。';
  }

  return (
    <>
      <Card style={styles.state}>
        {probing ? (
          <ActivityIndicator />
        ) : (
          <StateIcon name={isReady ? 'shield-checkmark-outline' : 'alert-circle-outline'} />
        )}
        <View aria-live="polite" style={styles.fill}>
          <Text style={styles.strong}>
            {probing ? '正在核对真实能力…' : isReady ? '处理身份已识别' : '还不能开始处理'}
          </Text>
          <Text style={styles.hint}>{accessText()}</Text>
        </View>
        {!probing && capability.eligibility === 'unreachable' ? (
          <RoundButton icon="refresh" label="重新核对导入能力" onPress={again} />
        ) : null}
      </Card>
      {session.aiAuthorized ? null : (
        <Button full label="去开启 AI 服务授权" onPress={() => navigation.navigate('我的数据与隐私')} />
      )}
      {agreed ? null : (
        <Button
          full
          icon="shield-checkmark-outline"
          label="确认公共内容共创授权"
          loading={consent.busy}
          onPress={() => void agree()}
        />
      )}
      {consentError ? <ErrorLine text="共创授权没有保存，请稍后重试。" /> : null}
      {files.length > 0 ? <ChosenFiles files={files} /> : null}
      <Transcripts transcripts={flow.transcripts} />
      {phase === 'idle' ? flow.message && <Text style={styles.hint}>{flow.message}</Text> : null}
      {phase === 'idle' ? null : <Progress flow={flow} files={files.length} />}
      {phase === 'completed' ? <ImportCandidates {...flow} /> : null}
      {phase === 'completed' && flow.message ? <ErrorLine text={flow.message} /> : null}
      {phase === 'completed' ? null : (
        <View style={styles.buttons}>
          <Button
            label={files.length > 0 ? '重新选择' : '选择文件'}
            accessibilityLabel={mayChoose ? '选择导入文件' : '当前处理方式还不能选择文件'}
            icon="folder-open-outline"
            variant={files.length > 0 ? 'secondary' : 'primary'}
            disabled={!mayChoose}
            onPress={() => void flow.chooseFiles()}
            style={styles.fill}
          />
          {files.length > 0 ? (
            <Button
              label={startLabel(flow, byok)}
              icon="cloud-upload-outline"
              disabled={!mayChoose}
              onPress={() => void flow.startImport()}
              style={styles.fill}
            />
          ) : null}
        </View>
      )}
      {flow.canCancel ? (
        <Button label="取消本次导入并删除隔离文件" variant="ghost" onPress={() => void flow.cancelImport()} />
      ) : null}
      <Boundaries intent={intent} byok={byok} stages={stages} />
      {dialog.dialog}
    </>
  );
}

/**
 * A PDF that hasn't been read yet comes first, whatever the phase or the way of processing. After
 * that only one phase each has its own wording: 'modeling' with the user's own key, 'reviewing' on
 * the platform.
 */
function startLabel({ phase, hasUnprepared }: StudyContentImport, byok: boolean): string {
  if (hasUnprepared) return '先读取 PDF 并预览';
  if (byok) return phase === 'modeling' ? '双模型处理中' : '上传并双模型审核';
  return phase === 'reviewing' ? '审核中' : '开始上传';
}

function StateIcon({ name }: { name: IconName }) {
  const { colors } = useAppTheme();
  return <Icon name={name} size={iconSize.xl} color={colors.brand} />;
}

/** What is taken, and what becomes of it. */
function Boundaries({ intent, byok, stages }: { intent: ImportIntent; byok: boolean; stages: Stages }) {
  useAppTheme();
  return (
    <Card style={styles.part}>
      <Text accessibilityRole="header" style={styles.strong}>
        当前链路状态
      </Text>
      {stages.map(([stage, state]) => (
        <View key={stage} style={styles.line}>
          <Text style={[styles.hint, styles.fill]}>{stage}</Text>
          <Text style={styles.hint}>{state}</Text>
        </View>
      ))}
      <Text accessibilityRole="header" style={styles.strong}>
        文件限制
      </Text>
      {STUDY_CONTENT_IMPORT_DISPLAY_LIMITS.map((limit) => (
        <Text key={limit} style={styles.hint}>
          • {limit}
        </Text>
      ))}
      <Text style={styles.hint}>
        选择文件只做本机检查；点击“开始上传”后，原文件才会进入当前账号的隔离区。上传前或处理中取消、以及会话 24
        小时过期，都会触发隔离文件删除。
        {byok
          ? '文件内容会交给你选择的两个模型厂商分别提取和复核；API Key 始终留在本机，本次模型执行只向澄屿回传签名凭证与结构化结果。'
          : '平台处理会按需要提取文字或识别图片，不会把原文件直接放进题库。'}
      </Text>
      <Text accessibilityRole="header" style={styles.strong}>
        后续审核状态
      </Text>
      <Text style={styles.hint}>{ABOUT[intent].steps.map((step, at) => `${at + 1} ${step}`).join(' › ')}</Text>
      {intent === 'community' ? (
        <Text style={styles.hint}>
          共创候选不会进入正式模拟考、正式评分、奖励、掌握度或能力评估；未通过审核不会公开。
        </Text>
      ) : null}
    </Card>
  );
}

function ChosenFiles({ files }: { files: readonly StudyContentImportFile[] }) {
  const { colors } = useAppTheme();
  return (
    <Card style={styles.part}>
      <Text accessibilityRole="header" style={styles.strong}>
        已选择 {files.length} 个文件
      </Text>
      {files.map((file) => (
        <View key={file.uri} style={styles.line}>
          <Icon
            name={file.format === 'image' ? 'image-outline' : 'document-text-outline'}
            size={iconSize.lg}
            color={colors.brand}
          />
          <Text numberOfLines={1} style={[styles.text, styles.fill]}>
            {file.name}
          </Text>
          <Text style={styles.hint}>{sizeText(file)}</Text>
        </View>
      ))}
    </Card>
  );
}

function Transcripts({ transcripts }: { transcripts: readonly StagedStudyImportPdfTranscript[] }) {
  useAppTheme();
  // Holds one uri for the whole list, so unfolding a transcript folds the one that was open.
  // `null` means that all are cut to eight lines.
  const [open, setOpen] = useState<string | null>(null);
  // `originalUri` serves as React key and as the mark of the open transcript, so it must be unique
  // in the list. `seen` switches the wording between text taken from the PDF and text transcribed
  // from its images.
  return transcripts.map(({ originalUri, file, text, pageCount, seen }) => {
    const isOpen = open === originalUri;
    return (
      <Card key={originalUri} style={styles.part}>
        <Text style={styles.strong}>{file.name}</Text>
        <Text style={styles.hint}>
          已完整读取 {pageCount}/{pageCount} 页 · {text.length.toLocaleString()} 字。PDF 原文件保留，上传的是带原页码的
          {seen ? '视觉转录文本；识别内容' : '文字；内容'}仍需你核对。
        </Text>
        <Text numberOfLines={isOpen ? undefined : 8} style={styles.text}>
          {text}
        </Text>
        <Button
          label={isOpen ? '收起来源全文' : '展开来源全文'}
          size="sm"
          variant="ghost"
          onPress={() => setOpen(isOpen ? null : originalUri)}
        />
      </Card>
    );
  });
}

/** Where the import stands. */
function Progress({ flow, files }: { flow: StudyContentImport; files: number }) {
  useAppTheme();
  const { phase, uploaded, step, counts } = flow;
  // `||` and not `??`, so an empty message also gets the general text.
  const message = flow.message || '文件只在当前账号隔离会话中处理。';
  // Decides between spinner and icon. 'reviewing' has to be added, or the wait for the platform
  // would show the alert icon.
  const isBusy = BUSY_PHASES.includes(phase) || phase === 'reviewing';
  // Typed over every phase, so a phase added to the hook won't compile until it has a title and a
  // text here. 'idle' is empty because `ImportRun` doesn't draw this card then. 'completed' leaves
  // `flow.message` out, as `ImportRun` shows it below the candidates as an error line.
  const says: Record<typeof phase, [title: string, text: string]> = {
    idle: ['', ''],
    preparing_pdf: [
      '正在逐页读取 PDF',
      '按当前 AI 设置确认视觉读取；全部页面完成后先预览，再上传。中途失败保留已完成页，可继续当前文件。',
    ],
    preflighting: ['正在做权威预检', message],
    creating: ['正在建立隔离会话', message],
    uploading: [`正在上传 ${uploaded}/${files}`, message],
    queueing: ['正在加入审核队列', message],
    modeling: [
      step === 'secondary' ? '第二步：独立模型正在复核' : '第一步：主模型正在提取',
      '先由主模型提取，再把原始来源与候选交给另一个模型复核；不会复制同一次输出冒充复核。',
    ],
    reviewing: ['平台正在提取并双重复核', flow.message || '页面会自动读取真实审核状态；候选未完成前不会显示假进度。'],
    completed: [
      `审核完成：通过 ${counts.accepted}，未通过 ${counts.rejected}，需重试 ${counts.retry}`,
      '私有草稿需由你逐条确认；共创候选可随时撤回，不会进入正式题库。',
    ],
    failed: ['这次导入没有完成', message],
    cancelled: ['这次导入已取消', message],
  };
  const [title, text] = says[phase];
  // Only these two phases have an icon of their own; any other that isn't busy, such as 'failed',
  // gets the alert icon.
  const icon = { completed: 'checkmark-circle-outline', cancelled: 'close-circle-outline' } as const;
  return (
    <Card style={styles.state}>
      {isBusy ? (
        <ActivityIndicator />
      ) : (
        <StateIcon name={phase === 'completed' || phase === 'cancelled' ? icon[phase] : 'alert-circle-outline'} />
      )}
      <View aria-live="polite" style={styles.fill}>
        <Text style={styles.strong}>{title}</Text>
        <Text style={styles.hint}>{text}</Text>
      </View>
    </Card>
  );
}

const styles = createThemedStyles((colors) => ({
  panel: { gap: spacing.lg },
  part: { gap: spacing.sm },
  fill: { flex: 1 },
  state: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  buttons: { flexDirection: 'row', gap: spacing.sm },
  title: { fontSize: font.h2, fontWeight: font.w_bold, color: colors.ink },
  strong: { fontSize: font.body, lineHeight: 22, fontWeight: font.w_semibold, color: colors.ink },
  text: { fontSize: font.body, lineHeight: 23, color: colors.inkSoft },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
}));
