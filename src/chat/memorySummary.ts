/** A reply counts twice: with the line that it answers. */
const MEMORY_SUMMARY_MESSAGE_INTERVAL = 6;
export const MEMORY_SUMMARY_WINDOW = 8;

export const shouldSummarizeMemory = (count: number) => count >= MEMORY_SUMMARY_MESSAGE_INTERVAL;
