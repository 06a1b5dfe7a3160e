/*
 * Takes material from pasted text, images or a document through to a request for a new pack.
 * usePackSource holds the material, its inspection and the error line, while this component holds
 * the size and the two confirmations. The order matters: the text must be inspected, the
 * inspection must raise nothing for review, and the confirmation must belong to that very
 * inspection. create runs these checks through problem before it starts the AI feature, then
 * reports the new pack's id through onMade.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { BYOK_FEATURE_PATHS } from '@/ai/byokFeature';
import { api } from '@/api';
import {
  type AppDialogApi,
  Button,
  Card,
  CheckRow,
  createThemedStyles,
  DisclosureNote,
  ErrorLine,
  font,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  Screen,
  spacing,
  TextField,
  useAppTheme,
} from '@/components/ui';
import { useAiFeature } from '@/components/useAiFeature';
import {
  LONGEST_PACK_TITLE,
  LONGEST_SOURCE,
  type PackSize,
  type PersonalStudyPackCapabilities,
  type PersonalStudyPackCreateRequest,
  type PersonalStudyPackInspection,
  SHORTEST_SOURCE,
} from '@/contracts/studyPacks';
import { PackSizes } from './PackSizes';
import { parsePackResult } from './packResult';
import { requestId, sourceCopy } from './packTexts';
import { usePackSource } from './usePackSource';

type PackCreationProps = {
  capabilities: PersonalStudyPackCapabilities | null;
  dialog: AppDialogApi;
  onBack(): void;
  onMade(packId: string): void;
};

/**
 * Typing limit of the text field, kept apart from LONGEST_SOURCE. Text over the accepted length
 * can thus be pasted in and cut down, with the counter turning to the danger colour, instead of
 * being chopped off by the field.
 */
const TYPED = 20_000;

/** From material to practice: choose it, look it through, say how much. */
export function PackCreation({ capabilities, dialog, onBack, onMade }: PackCreationProps) {
  useAppTheme();
  // The material's state lives in this hook, and source.busy both disables the three source
  // buttons and shows progress on the inspect button.
  const source = usePackSource(dialog);
  const feature = useAiFeature('personal_study_pack', dialog);
  const [count, setCount] = useState<PackSize>(10);
  // Tied to no particular text, so it stays ticked when the material changes, unlike the privacy
  // confirmation below.
  const [mayUse, setMayUse] = useState(false);
  // Holds the inspection that was confirmed, not a plain yes or no, so that a tick cannot outlive
  // the result it was given for.
  const [cleaned, setCleaned] = useState<PersonalStudyPackInspection | null>(null);
  /** Sent again after a lost answer, it is still one pack. */
  const [clientRequestId] = useState(() => requestId('study-pack'));
  const { text, inspection, sourceType, sourceName } = source;
  // Title and text are trimmed for the length checks and the request, while the fields go on
  // showing what was typed. A title of spaces alone therefore counts as missing.
  const title = source.title.trim();
  const sourceText = text.trim();
  // Compared by identity: a new inspection object unticks the box even if its text is the same.
  // The null test is needed because before any inspection both sides are null and would otherwise
  // count as confirmed.
  const isClean = cleaned !== null && cleaned === inspection;
  // Undefined while capabilities are unknown, which the price line shows as a dash. Zero hides
  // that line altogether. With a price of 2 and 10 questions, it names 20 coins as the most to be
  // reserved.
  const price = capabilities?.coinsPerQuestion;

  // Returns the first obstacle as text for the error line, or null when the request may go out.
  // The checks follow the order of the form, so the user is led from top to bottom.
  function problem(): string | null {
    if (!title) return '请给这份资料起一个名字。';
    // length counts UTF-16 units, so a common Chinese character is one and many emoji are two.
    if (sourceText.length < SHORTEST_SOURCE) return '有效文字太少，至少需要 80 个字。';
    if (sourceText.length > LONGEST_SOURCE) return '确认内容不能超过 8,000 字。';
    // Compares the untrimmed text, so even an added space calls for a new inspection. With no
    // inspection yet the left side is undefined and also differs, which is why the next line can
    // read inspection without a null check.
    if (inspection?.text !== text) return '文字修改后，请重新进行隐私检查。';
    if (inspection.requiresReview) return '仍检测到可能的隐私信息，请先删除后重新检查。';
    // The privacy box is not shown while an inspection requires review, so this last step can be
    // met only once the check above passes.
    return mayUse && isClean ? null : '请完成资料权利和隐私确认。';
  }

  async function create() {
    const wrong = problem();
    // Set on success too: null clears the message left by an earlier attempt.
    source.setError(wrong);
    if (wrong) return;
    // The two literal true values hold only because problem returned null, which needs both boxes
    // ticked. Building this request before that check would claim confirmations nobody gave.
    const request: PersonalStudyPackCreateRequest = {
      clientRequestId,
      title,
      sourceType,
      sourceName,
      sourceText,
      questionCount: count,
      rightsConfirmed: true,
      privacyReviewed: true,
    };
    // Resolves to the pack's id by either route: platform reads it from the created pack, and
    // parseResult supplies it for the other.
    const packId = await feature.start({
      platform: async (token) => (await api.createPersonalStudyPack(token, request)).pack.id,
      paths: BYOK_FEATURE_PATHS.personalStudyPack,
      request,
      parseResult: parsePackResult,
      failed: { title: '学习包没有创建成功', fallback: '操作没有完成，请稍后重试。' },
    });
    // Without an id the form stays as it is, so material and confirmations are kept for another
    // attempt.
    if (packId) onMade(packId);
  }

  return (
    <GlassHeaderScreen title="新的学习包" onBack={onBack}>
      <Screen contentStyle={styles.page}>
        <Text accessibilityRole="header" style={styles.heading}>
          1. 选择资料
        </Text>
        <View style={styles.row}>
          <SourceButton
            label="粘贴文字"
            chosen={sourceType === 'paste'}
            disabled={source.busy}
            onPress={source.paste}
          />
          <SourceButton
            label="选择图片"
            chosen={sourceType === 'image'}
            disabled={source.busy}
            onPress={source.pickImages}
          />
          <SourceButton
            label="选择文档"
            chosen={sourceType !== 'paste' && sourceType !== 'image'}
            disabled={source.busy}
            onPress={source.pickDocument}
          />
        </View>
        <Text style={styles.hint}>
          图片 1–6 张（每张≤5MB、总计≤20MB）；TXT≤512KB；Word≤5MB；PDF≤10MB
          且≤20页。扫描页经确认后逐页交给视觉模型；加密 PDF 请先解锁。
        </Text>
        <TextField
          accessibilityLabel="学习包名称"
          placeholder="学习包名称"
          value={source.title}
          onChangeText={source.setTitle}
          maxLength={LONGEST_PACK_TITLE}
        />
        <TextField
          accessibilityLabel="学习资料"
          placeholder="粘贴需要学习的资料。图片由 AI 看图读取；请核对内容和个人信息，不直接进入公共题库。"
          value={text}
          onChangeText={source.write}
          maxLength={TYPED}
          multiline
          inputStyle={styles.input}
        />
        <View style={styles.line}>
          <Text numberOfLines={1} style={[styles.hint, styles.fill]}>
            {source.busy ? '正在识别所选资料…' : `${sourceName} · ${sourceCopy(sourceType)}`}
          </Text>
          <Text style={[styles.hint, text.length > LONGEST_SOURCE && styles.danger]}>{text.length}/8000 字</Text>
        </View>
        <Button
          label="检查隐私与可用文字"
          variant={inspection ? 'secondary' : 'primary'}
          full
          loading={source.busy}
          disabled={!sourceText}
          onPress={source.inspect}
        />
        {inspection ? <Inspection inspection={inspection} /> : null}
        <Text accessibilityRole="header" style={styles.heading}>
          2. 选择题量
        </Text>
        <PackSizes capabilities={capabilities} chosen={count} onChoose={setCount} />
        {price === 0 ? null : (
          <Text style={styles.hint}>
            确认时最多预留 {price ? price * count : '—'} 金币。只按实际成功题数每题 {price ?? '—'}{' '}
            金币结算；少生成自动退差额，少于3道有效题或失败全额退回。
          </Text>
        )}
        <CheckRow
          label="我有权使用这份资料；不上传无权传播的教材、内部考试材料或受限制内容。"
          checked={mayUse}
          onChange={setMayUse}
        />
        {inspection?.requiresReview ? null : (
          <CheckRow
            label="我已检查并删除患者、病历、身份证、电话等个人敏感信息。"
            checked={isClean}
            onChange={(checked) => setCleaned(checked ? inspection : null)}
          />
        )}
        <ErrorLine text={source.error} />
        <Button label="确认并开始整理" size="lg" full loading={feature.busy} onPress={() => void create()} />
        <DisclosureNote>
          学习包 · 含 AI
          生成内容。原文件不进入公共题库；删除学习包会同步清理原文及包内题目、知识卡和提醒，已另存到珀珀笔记的独立副本由你在对应笔记本中管理。
        </DisclosureNote>
      </Screen>
      {dialog.dialog}
    </GlassHeaderScreen>
  );
}

type SourceButtonProps = { label: string; chosen: boolean; disabled: boolean; onPress(): void };

/**
 * chosen is taken out and turned into a variant, and the remaining props pass straight to Button.
 * The equal flex shares the row evenly among the three sources.
 */
const SourceButton = ({ chosen, ...button }: SourceButtonProps) => (
  <Button size="sm" variant={chosen ? 'secondary' : 'ghost'} style={{ flex: 1 }} {...button} />
);

function Inspection({ inspection }: { inspection: PersonalStudyPackInspection }) {
  useAppTheme();
  // requiresReview switches the heading, the border and the closing advice together. A missing or
  // zero pageCount leaves out the page part, as for pasted text that has no pages.
  const { requiresReview, acceptedCharCount, pageCount, truncated, issues } = inspection;
  return (
    <Card tone="solid" style={[styles.inspection, requiresReview && styles.warning]}>
      <Text accessibilityLiveRegion="polite" style={styles.strong}>
        {requiresReview ? '发现可能的隐私信息' : '文字检查通过'}
      </Text>
      <Text style={styles.hint}>
        有效 {acceptedCharCount} 字{pageCount ? ` · ${pageCount} 页` : ''}
        {truncated ? ' · 已按 8,000 字上限截取' : ''}
      </Text>
      {issues.map(({ kind, match }) => (
        <Text key={match} style={styles.danger}>
          • {kind}：{match}
        </Text>
      ))}
      {requiresReview ? <Text style={styles.hint}>请在上方删除患者信息、联系方式等内容，修改后重新检查。</Text> : null}
    </Card>
  );
}

/**
 * The input grows with its text between the two heights and scrolls beyond the larger one.
 */
const styles = createThemedStyles((colors) => ({
  page: { gap: spacing.md, paddingTop: HEADER_CONTENT_INSET },
  heading: { marginTop: spacing.sm, fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  strong: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  danger: { fontSize: font.small, color: colors.dangerText },
  row: { flexDirection: 'row', gap: spacing.sm },
  line: { flexDirection: 'row', gap: spacing.md },
  fill: { flex: 1 },
  input: { minHeight: 170, maxHeight: 320 },
  inspection: { gap: spacing.xs },
  warning: { borderColor: colors.warning },
}));
