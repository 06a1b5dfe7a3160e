/*
 * Reads requests for facets of a tree node and the answers that fit them. The list of kinds serves
 * three ends: it limits what a request may ask, what an item may be, and how items are sorted. An
 * item is first checked for agreement between its kind, privacy and source; the list is then
 * checked for size, duplicates, order and the requested kind, and the answer for its target,
 * mapping and cursor.
 */
import { identifier, integer, record, schemaVersion } from '../exactRecords';
import { checked, contract, nullable, oneOf } from '../reading';
import { answerContract, areNull, areSet, expectTarget, sha256, target, text } from './frame';
import { cursor, expectFullPage, inOrder, isEmptyPage, pageOf } from './pages';

/** Reviewed knowledge around a node: drugs, examinations, guidelines, and cases that name no patient. */
export const MEDICAL_KNOWLEDGE_HUB_FACETS_SCHEMA_VERSION = 1;
export const MEDICAL_KNOWLEDGE_HUB_FACETS_MAX_LIMIT = 20;

/** In the order in which an answer lists them. */
const FACET_TYPES = ['drug', 'examination', 'guideline', 'case'] as const;

/**
 * A null facetType asks for facets of all kinds; a null cursor asks for the first page.
 */
const parseRequest = record({
  schemaVersion,
  target,
  facetType: nullable(oneOf(FACET_TYPES)),
  cursor,
  limit: integer(1, MEDICAL_KNOWLEDGE_HUB_FACETS_MAX_LIMIT),
});

/**
 * The check stands in readFirst after the members it compares, so a mismatch among them is told
 * before problems in the text members, such as an overlong rationale.
 */
const parseItem = record(
  {
    relatedKnowledgeNodeId: identifier(),
    relatedCanonicalName: text(240),
    relatedTreeNodeId: nullable(identifier()),
    facetType: oneOf(FACET_TYPES),
    rank: integer(1, 1000),
    rationale: text(1000),
    reviewStatus: oneOf(['human_reviewed']),
    privacyStatus: oneOf(['not_applicable', 'deidentified']),
    sourceKind: oneOf(['reviewed_textbook', 'reviewed_guideline', 'deidentified_case']),
    sourceVersion: text(160),
    sourceContentHash: sha256,
  },
  {
    readFirst: [
      'facetType',
      'privacyStatus',
      'sourceKind',
      'sourceContentHash',
      ({ facetType, privacyStatus, sourceKind }, expect) => {
        const isCase = facetType === 'case';
        const privacy = isCase ? 'deidentified' : 'not_applicable';
        // The privacy status follows from the kind in both directions: a case must be
        // "deidentified", and any other kind must be "not_applicable".
        expect(privacyStatus === privacy, '.privacyStatus', privacy, privacyStatus);
        const source = isCase ? 'deidentified_case' : 'reviewed source';
        // Comparing two booleans covers both directions at once: a case must come from
        // "deidentified_case", and nothing else may. A drug from that source gives true against
        // false and is refused.
        expect((sourceKind === 'deidentified_case') === isCase, '.sourceKind', source, sourceKind);
        const isGuideline = sourceKind === 'reviewed_guideline';
        // Holds one way only: a guideline needs a guideline as its source, but a drug or an
        // examination may cite one too.
        expect(facetType !== 'guideline' || isGuideline, '.sourceKind', 'reviewed_guideline', sourceKind);
      },
    ],
  },
);

export type MedicalKnowledgeHubFacetsRequest = ReturnType<typeof parseRequest>;
export type MedicalKnowledgeHubFacetItem = ReturnType<typeof parseItem>;

/**
 * The kind is part of the identity, so one node from one source may appear once as a drug and
 * again as an examination. For sorting, the kind becomes its index in FACET_TYPES: a drug of rank
 * 9 starts with 0 and precedes an examination of rank 1, which starts with 1. Reordering
 * FACET_TYPES therefore changes which answers are accepted.
 */
const parseItems = ({ limit, facetType: asked }: MedicalKnowledgeHubFacetsRequest) =>
  checked(
    inOrder(
      pageOf(
        parseItem,
        limit,
        'unique source, related node and facet identities',
        (item) => `${item.sourceContentHash} ${item.relatedKnowledgeNodeId} ${item.facetType}`,
      ),
      'facet, rank and identity ascending order',
      (item) => [FACET_TYPES.indexOf(item.facetType), item.rank, item.relatedKnowledgeNodeId, item.sourceContentHash],
    ),
    (items, expect) => {
      if (asked === null) return;
      for (const [index, { facetType }] of items.entries()) {
        // The path is relative to the list, so the second item is reported as $.items[1].facetType
        // in the full answer.
        expect(facetType === asked, `[${index}].facetType`, asked, facetType);
      }
    },
  );

const answerTo = (request: MedicalKnowledgeHubFacetsRequest) =>
  checked(
    record({
      schemaVersion,
      target,
      mappingState: oneOf(['mapped', 'unmapped']),
      knowledgeNodeId: nullable(identifier()),
      canonicalName: nullable(text(240)),
      domainId: nullable(identifier()),
      domainName: nullable(text(240)),
      items: parseItems(request),
      nextCursor: cursor,
    }),
    (answer, expect, received) => {
      expectTarget(request.target, answer.target, expect);
      const identity = [answer.knowledgeNodeId, answer.canonicalName, answer.domainId, answer.domainName];
      if (answer.mappingState === 'mapped') {
        expect(areSet(...identity), '', 'mapped canonical and domain identity', received);
      } else {
        // Domain and node stand or fall together: unmapped means that all four are null, with no
        // items and no cursor. Mapped needs all four but may have an empty list.
        expect(areNull(...identity) && isEmptyPage(answer), '', 'zeroed unmapped response', received);
      }
      expectFullPage(request.limit, answer, expect);
    },
  );

export type MedicalKnowledgeHubFacetsResponse = ReturnType<ReturnType<typeof answerTo>>;

export const parseMedicalKnowledgeHubFacetsRequest = contract('medical knowledge hub facets request', parseRequest);
export const parseMedicalKnowledgeHubFacetsResponseForRequest = answerContract(
  'medical knowledge hub facets response',
  parseMedicalKnowledgeHubFacetsRequest,
  answerTo,
);
