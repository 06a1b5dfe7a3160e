/*
 * Runs the two ways of sharing a picture: a dialog that takes a long chat reply, and a card built
 * from HTML on the spot. The card path goes from an HTML string through the brand signature and
 * the renderer to the share actions, and a failure along the way ends in a notice. Both the share
 * actions and that notice use the one dialog object created here, whose element has to stay in the
 * markup.
 */
import { useEffect, useState } from 'react';
import { userFacingErrorMessage } from '@/api/userFacingError';
import { ChatReplyShareModal } from '@/components/ChatReplyShareModal';
import { presentLocalShareCardActions } from '@/components/presentShareCard';
import { Button, useAppDialog, useAppTheme } from '@/components/ui';
import { aigcMetadata } from '@/export/aigcPng';
import { applyBrandSignatureToHtml, resolveStoredBrandSignature } from '@/export/brandSignature';
import { currentMipoShareDataUri } from '@/export/dataUris';
import { EXPORT_FONTS } from '@/export/html';
import { SHARE_CARD_4_5_PAGE } from '@/export/printPageSize';
import { renderHtmlShareCard } from '@/export/shareCard';
import { activateFootprintShareAccount } from '@/footprint/shareCache';
import { KitRow, KitSection } from './KitSection';
import { LONG_REPLY } from './kitReply';

export function KitSharing() {
  const { colors } = useAppTheme();
  const dialog = useAppDialog();
  // The share dialog is mounted only while this is true, so each opening starts it with fresh
  // state.
  const [open, setOpen] = useState(false);
  // The void operator makes the effect return undefined, so React does not take the call's result
  // for a cleanup function. The account id is the same 'kit' that the share dialog and the card's
  // namespace use.
  useEffect(() => void activateFootprintShareAccount('kit'), []);

  // Colours come from the render in which the button was pressed, so the card follows the current
  // skin.
  async function card() {
    // The body is 1080 by 1350 pixels, a ratio of 4 to 5, and has to agree with the page size
    // handed to the renderer. The mascot is embedded as a data URI, so the document needs no
    // separate image file. Its await sits inside the template, so a failed load rejects before any
    // rendering begins.
    const html = `<!doctype html><html lang="zh-CN"><head><meta charset="utf-8"><style>
      @page { size: 1080px 1350px; margin: 0; }
      body { margin: 0; width: 1080px; height: 1350px; display: flex; flex-direction: column; font-family: ${EXPORT_FONTS}; background: ${colors.brandTint}; color: ${colors.ink}; }
      main { flex: 1; display: flex; flex-direction: column; align-items: center; justify-content: center; }
      .face { width: 520px; } h1 { font-size: 72px; } p { margin: 0; font-size: 34px; color: ${colors.muted}; }
    </style></head><body><main><img class="face" src="${await currentMipoShareDataUri()}" alt="">
      <h1>连续复习 30 天</h1><p>慢慢来，比较快。</p></main></body></html>`;
    // The signature is added to the finished HTML, before rendering, so that it becomes part of
    // the picture. The renderer's result is passed on without an await here.
    const picture = renderHtmlShareCard({
      html: applyBrandSignatureToHtml(html, await resolveStoredBrandSignature()),
      pageSize: SHARE_CARD_4_5_PAGE,
      namespace: 'kit',
      documentId: 'card',
      cacheDirectory: 'KitCards',
      fileName: '连续复习 30 天',
      aigcMetadata: aigcMetadata('kit-card', 'kit'),
    });
    await presentLocalShareCardActions(picture, { dialog, title: '连续复习 30 天' });
  }

  // Receives what card rejects with. The press handler discards the promise with void, so this
  // catch is the only place where a failure becomes visible to the reader.
  const tell = (error: unknown) =>
    dialog.showNotice({ title: '没有做成', message: userFacingErrorMessage(error, '请再试一次。'), tone: 'danger' });

  return (
    <KitSection title="带走的图片" note="每张图都写有“由 AI 生成”的标识，别人写的文字永远只是文字。">
      <KitRow name="ChatReplyShareModal · renderHtmlShareCard">
        <Button label="分享一条长回复" size="sm" variant="secondary" onPress={() => setOpen(true)} />
        <Button label="分享一张卡片" size="sm" variant="secondary" onPress={() => void card().catch(tell)} />
      </KitRow>
      {open ? (
        <ChatReplyShareModal
          content={LONG_REPLY}
          userId="kit"
          assertCurrent={() => {}}
          onClose={() => setOpen(false)}
        />
      ) : null}
      {dialog.dialog}
    </KitSection>
  );
}
