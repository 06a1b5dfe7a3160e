/*
 * Checks answers about facets against the request that asked for them. One valid answer holds an
 * item of each kind, and the refusals change either the page or a single item of it. The expected
 * lists also fix the order in which problems are told.
 */
import { expect, it } from 'vitest';
import { problemsOf } from '../testProblems';
import { parseMedicalKnowledgeHubFacetsResponseForRequest as parseResponseFor } from './facets';

const target = { scope: 'public', treeId: 't1', nodeId: 'heart' };
const request = { schemaVersion: 1, target, facetType: null, cursor: null, limit: 20 };
/**
 * Node and hash are the same for each facet, so the kind alone keeps the four items of the answer
 * from being duplicates.
 */
const facet = (facetType: string, privacyStatus: string, sourceKind: string, more = {}) => ({
  relatedKnowledgeNodeId: 'k1',
  relatedCanonicalName: '呋塞米',
  relatedTreeNodeId: 'n1',
  facetType,
  rank: 1,
  rationale: '常用',
  reviewStatus: 'human_reviewed',
  privacyStatus,
  sourceKind,
  sourceVersion: '1',
  sourceContentHash: 'a'.repeat(64),
  ...more,
});
/**
 * Rank 9 stands ahead of the examination's rank 1 in the valid answer, which shows that the kind
 * is compared before the rank.
 */
const drug = facet('drug', 'not_applicable', 'reviewed_textbook', { rank: 9 });
const examination = facet('examination', 'not_applicable', 'reviewed_guideline');
const guideline = facet('guideline', 'not_applicable', 'reviewed_guideline');
const patient = facet('case', 'deidentified', 'deidentified_case');
const answer = {
  schemaVersion: 1,
  target,
  mappingState: 'mapped',
  knowledgeNodeId: 'k0',
  canonicalName: '循环系统',
  domainId: 'medicine',
  domainName: '医学',
  items: [drug, examination, guideline, patient],
  nextCursor: null,
};
const ofDrugs = { ...request, facetType: 'drug' };

it('lists facets by their kind', () => {
  expect(parseResponseFor(request, answer)).toEqual(answer);
});

// In the case of the unwanted kind, the two items are in proper order, so the filter is the sole
// reason for refusal. The drug known from a case has a rationale one character too long as well:
// its source is told first because the check on kinds and sources runs before the rationale is
// read. The unmapped answer keeps its identity and its items, yet gives one problem for the whole.
it.each<[string, object, object, string[]]>([
  [
    'kinds out of order',
    request,
    { items: [examination, drug] },
    ['$.items[1] facet, rank and identity ascending order'],
  ],
  ['a kind that was not asked for', ofDrugs, { items: [drug, examination] }, ['$.items[1].facetType drug']],
  [
    'a case of a named patient',
    request,
    { items: [{ ...patient, privacyStatus: 'not_applicable' }] },
    ['$.items[0].privacyStatus deidentified'],
  ],
  [
    'a drug known from a case, before what else is wrong with it',
    request,
    { items: [{ ...drug, sourceKind: 'deidentified_case', rationale: 'x'.repeat(1001) }] },
    ['$.items[0].sourceKind reviewed source', '$.items[0].rationale text(1-1000)'],
  ],
  [
    'a guideline from a textbook',
    request,
    { items: [{ ...guideline, sourceKind: 'reviewed_textbook' }] },
    ['$.items[0].sourceKind reviewed_guideline'],
  ],
  ['a domain without a name', request, { domainName: null }, ['$ mapped canonical and domain identity']],
  ['an unmapped node with facets', request, { mappingState: 'unmapped' }, ['$ zeroed unmapped response']],
])('refuses %s', (_, asked, change, problems) => {
  expect(problemsOf(() => parseResponseFor(asked, { ...answer, ...change }))).toEqual(problems);
});
