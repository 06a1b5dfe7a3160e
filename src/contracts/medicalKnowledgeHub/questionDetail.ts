/*
 * Reads the request for one question and the answer to it. The answer carries the question's id
 * twice, at the top and inside the question, and both must match the request. After its members
 * are read, the answer is checked for target, ids and mapping, with a null question counting as
 * empty.
 */
import { identifier, record, schemaVersion } from '../exactRecords';
import { checked, contract, nullable, oneOf } from '../reading';
import { answerContract, expectMapping, expectTarget, target } from './frame';
import { answerFirst, maybeEmpty, questionReader } from './question';

/** One question under a node, with everything that explains it. */
export const MEDICAL_KNOWLEDGE_HUB_EVIDENCE_QUESTION_DETAIL_SCHEMA_VERSION = 1;

const parseRequest = record({ schemaVersion, target, questionId: identifier() });
/**
 * Holds the shared members and no more, so a review member such as `due` is refused as an unknown
 * field.
 */
const parseQuestion = questionReader((questionMembers) => record(questionMembers, { readFirst: answerFirst }));

export type MedicalKnowledgeHubEvidenceQuestionDetailRequest = ReturnType<typeof parseRequest>;
export type MedicalKnowledgeHubQuestion = ReturnType<typeof parseQuestion>;

/**
 * canonicalName may be an empty string as far as its own reader goes, but expectMapping then
 * refuses it for a mapped node, since it asks for a filled name.
 */
const answerTo = (request: MedicalKnowledgeHubEvidenceQuestionDetailRequest) =>
  checked(
    record({
      schemaVersion,
      target,
      questionId: identifier(),
      mappingState: oneOf(['mapped', 'unmapped']),
      knowledgeNodeId: nullable(identifier()),
      canonicalName: nullable(maybeEmpty(240)),
      question: nullable(parseQuestion),
    }),
    (answer, expect, received) => {
      const { question } = answer;
      const asked = request.questionId;
      expectTarget(request.target, answer.target, expect);
      expect(answer.questionId === asked, '.questionId', asked, answer.questionId);
      // A null question passes, so a mapped node may answer that the question is not known. An
      // unmapped node must answer with null.
      expect(!question || question.questionId === asked, '.question.questionId', asked, question?.questionId);
      expectMapping(answer, question === null, expect, received);
    },
  );

export type MedicalKnowledgeHubEvidenceQuestionDetailResponse = ReturnType<ReturnType<typeof answerTo>>;

export const parseMedicalKnowledgeHubEvidenceQuestionDetailRequest = contract(
  'medical knowledge hub evidence question detail request',
  parseRequest,
);
export const parseMedicalKnowledgeHubEvidenceQuestionDetailResponseForRequest = answerContract(
  'medical knowledge hub evidence question detail response',
  parseMedicalKnowledgeHubEvidenceQuestionDetailRequest,
  answerTo,
);
