import { createEmitter } from '@/core/signals';
import type { LegalDocumentType } from './format';

const requests = createEmitter<LegalDocumentType>();

/** Shows a legal document over whatever is on screen. Works everywhere, also before the privacy notice is accepted. */
export const openAppLegalDocument: (type: LegalDocumentType) => void = requests.emit;

/** For the one host that shows the documents. */
export const subscribeAppLegalDocuments = requests.subscribe;
