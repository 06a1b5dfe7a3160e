/*
 * Runs the host against a local HTTP server and counts the requests it receives, to check both
 * what is shown and when it asks for corrections. Each test mounts the host, waits for the request
 * sent on mounting, and then opens documents through the same function the app uses. The store
 * outlives a single render, so it is reset before each test.
 */
import { act, fireEvent, render, screen, within } from '@testing-library/react';
import { Text } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { setApiBaseUrl } from '@/api/baseUrls';
import { sendJson, startTestServer } from '@/api/testServer';
import { openAppLegalDocument } from '@/legal/documents';
import type { LegalDocumentType } from '@/legal/format';
import { legalAnswer, publishedDocument } from '@/legal/sampleAnswer';
import { refreshLegalDocuments, resetLegalDocumentStore } from '@/legal/store';
import { AppLegalModalHost } from './LegalModalHost';

let server: Awaited<ReturnType<typeof startTestServer>>;
/**
 * The server reads this variable at each request, so a test can change the answer between two of
 * them.
 */
let published = legalAnswer({ documents: [] });

beforeEach(async () => {
  resetLegalDocumentStore();
  published = legalAnswer({ documents: [] });
  server = await startTestServer((response) => sendJson(response, 200, published));
  // The address must be set before anything is rendered, because mounting the host already sends a
  // request.
  await setApiBaseUrl(server.url);
});
afterEach(async () => {
  await server.close();
});

const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 24, right: 0, bottom: 16, left: 0 },
};
const start = () =>
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <AppLegalModalHost>
        <Text>隐私保护提示</Text>
      </AppLegalModalHost>
    </SafeAreaProvider>,
  );
const open = (type: LegalDocumentType) => act(() => openAppLegalDocument(type));
async function requests(count: number) {
  await vi.waitFor(() => expect(server.seen).toHaveLength(count));
  // Joins the one that is running.
  await refreshLegalDocuments();
}

it('shows any document over the app, counted by place, and looks for corrections each time one opens', async () => {
  start();
  await requests(1);

  open('privacy');
  const policy = within(await screen.findByRole('dialog', { name: '澄屿隐私政策' }));
  await policy.findByText('更新于 2026-09-12 · 共 10 节');
  for (const number of ['01', '1', '10']) expect(policy.getAllByText(number).length).toBeGreaterThan(0);
  expect(policy.getByRole('heading', { name: '处理时限与政策更新' })).toBeTruthy();
  await requests(2);

  // Privacy is open already, so opening it again changes no state and sends nothing. Only the
  // switch to complaints asks again, which makes three requests and not four.
  open('privacy');
  open('complaints');
  await screen.findByRole('dialog', { name: '投诉举报须知' });
  await requests(3);

  fireEvent.click(screen.getByRole('button', { name: '关闭法律文档' }));
  await vi.waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  screen.getByText('隐私保护提示');
});

it('replaces the text that is being read as soon as a corrected one arrives', async () => {
  start();
  await requests(1);
  // Set after the first, empty answer has been taken in, so the corrected title can come only from
  // the request that opening sends.
  published = legalAnswer({ documents: [publishedDocument('terms', { title: '澄屿用户协议（订正）' })] });
  open('terms');
  await screen.findByRole('dialog', { name: '澄屿用户协议（订正）' });
  await screen.findByText('更新于 2026-09-20 · 共 1 节');
});
