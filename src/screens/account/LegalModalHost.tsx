import { type ReactNode, useEffect, useState } from 'react';
import { lazyScreen } from '@/components/lazyScreen';
import { ModalLayer } from '@/components/ui';
import { subscribeAppLegalDocuments } from '@/legal/documents';
import type { LegalDocumentType } from '@/legal/format';
import {
  getLegalDocumentResolution,
  hydrateLegalDocumentsFromCache,
  refreshLegalDocuments,
  subscribeLegalDocumentResolution,
} from '@/legal/store';

const LegalDocumentPage = lazyScreen(async () => (await import('./LegalDocumentPage')).LegalDocumentPage);

/** Shows the legal documents above everything, so that they can be read before anything is accepted. */
export function AppLegalModalHost({ children }: { children: ReactNode }) {
  const [type, setType] = useState<LegalDocumentType | null>(null);
  const [resolution, setResolution] = useState(getLegalDocumentResolution);
  const close = () => setType(null);

  useEffect(() => {
    const subscriptions = [subscribeAppLegalDocuments(setType), subscribeLegalDocumentResolution(setResolution)];
    // In this order, so that an answer of the server is never replaced by the older one kept here.
    hydrateLegalDocumentsFromCache()
      .then(() => refreshLegalDocuments())
      .catch(() => {});
    return () => {
      for (const unsubscribe of subscriptions) unsubscribe();
    };
  }, []);

  useEffect(() => {
    if (type) refreshLegalDocuments({ force: true }).catch(() => {});
  }, [type]);

  return (
    <>
      {children}
      <ModalLayer
        visible={type !== null}
        onRequestClose={close}
        animation="slide"
        scrim={false}
        label={type ? resolution.documents[type].title : undefined}
      >
        {type ? <LegalDocumentPage type={type} document={resolution.documents[type]} onClose={close} /> : null}
      </ModalLayer>
    </>
  );
}
