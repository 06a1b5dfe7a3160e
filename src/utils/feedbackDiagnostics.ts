import { getFeedbackNetworkDiagnosticsText } from '@/api/diagnostics';
import { device } from '@/native/device';
import { floatingOverlay } from '@/native/floatingOverlay';
import { buildFeedbackDiagnosticsText } from '@/utils/feedbackDiagnosticText';
import { getJankReportText } from '@/utils/jankRecorder';
import { getRecentLogsText } from '@/utils/logBuffer';

function nativeDiagnostics(): string {
  try {
    return floatingOverlay.getNativeDiagnostics();
  } catch {
    return '';
  }
}

/** Which app on which system a report comes from. */
export const reportOrigin = {
  platform: device.platform === 'android' ? `android ${device.apiLevel ?? ''}`.trim() : device.platform,
  appVersion: device.appVersion,
};

/** What the app can tell of its last minutes: categories, times and request ids, nothing that anybody wrote. */
export const collectFeedbackDiagnostics = () =>
  buildFeedbackDiagnosticsText({
    network: getFeedbackNetworkDiagnosticsText(),
    jank: getJankReportText(),
    logs: getRecentLogsText(),
    native: nativeDiagnostics(),
  });
