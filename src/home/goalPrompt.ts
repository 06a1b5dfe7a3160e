let putOff = false;

/** Whether the question for a main goal was put off. It is asked again after the next start of the app. */
export const isLearningGoalPromptSessionDismissed = () => putOff;
export const markLearningGoalPromptSessionDismissed = () => {
  putOff = true;
};
