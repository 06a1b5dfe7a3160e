import { call } from '../call';

/** The server decides about the reward, once for each account and campaign. */
export type DiagnosticFeedbackAnswer = { alreadySubmitted?: boolean; reward?: { coins: number; exp: number } };

export const feedback = {
  submitFeedback: (token: string, feedback: object) =>
    call<{ ticketNo: string }>('POST', '/app-feedback', token, feedback),
  submitDiagnosticFeedback: (token: string, report: object) =>
    call<DiagnosticFeedbackAnswer>('POST', '/app-feedback/diagnostics', token, report),
};
