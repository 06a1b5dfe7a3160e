import { lazyScreen } from './lazyScreen';

/**
 * Every screen that is loaded on its first visit. The order gives the numbers of the timing log, so new ones go to the end.
 * A screen is built in its own file; this table needs no change for it.
 */
export const ChatScreen = lazyScreen(() => import('@/screens/chat/ChatScreen').then((file) => file.ChatScreen));
export const FootprintScreen = lazyScreen(() =>
  import('@/screens/footprint/FootprintScreen').then((file) => file.FootprintScreen),
);
export const FootprintDetailScreen = lazyScreen(() =>
  import('@/screens/footprint/FootprintDetailScreen').then((file) => file.FootprintDetailScreen),
);
export const FootprintStickerCollectionScreen = lazyScreen(() =>
  import('@/screens/footprint/FootprintStickerCollectionScreen').then((file) => file.FootprintStickerCollectionScreen),
);
export const FootprintRecapScreen = lazyScreen(() =>
  import('@/screens/footprint/FootprintRecapScreen').then((file) => file.FootprintRecapScreen),
);
export const FootprintOceanMailboxScreen = lazyScreen(() =>
  import('@/screens/footprint/FootprintOceanMailboxScreen').then((file) => file.FootprintOceanMailboxScreen),
);
export const TasksScreen = lazyScreen(() => import('@/screens/tasks/TasksScreen').then((file) => file.TasksScreen));
export const MemoryScreen = lazyScreen(() => import('@/screens/chat/MemoryScreen').then((file) => file.MemoryScreen));
export const SettingsScreen = lazyScreen(() =>
  import('@/screens/settings/SettingsScreen').then((file) => file.SettingsScreen),
);
export const ExamScreen = lazyScreen(() => import('@/screens/learning/ExamScreen').then((file) => file.ExamScreen));
export const MockExamScreen = lazyScreen(() =>
  import('@/screens/exam/MockExamScreen').then((file) => file.MockExamScreen),
);
export const MemorizeScreen = lazyScreen(() =>
  import('@/screens/exam/MemorizeScreen').then((file) => file.MemorizeScreen),
);
export const CareerScreen = lazyScreen(() =>
  import('@/screens/learning/CareerScreen').then((file) => file.CareerScreen),
);
export const PreferencesScreen = lazyScreen(() =>
  import('@/screens/settings/PreferencesScreen').then((file) => file.PreferencesScreen),
);
export const ReminderSettingsScreen = lazyScreen(() =>
  import('@/screens/reminders/ReminderSettingsScreen').then((file) => file.ReminderSettingsScreen),
);
export const AboutScreen = lazyScreen(() => import('@/screens/settings/AboutScreen').then((file) => file.AboutScreen));
export const PrivacyDataScreen = lazyScreen(() =>
  import('@/screens/settings/PrivacyDataScreen').then((file) => file.PrivacyDataScreen),
);
export const FloatingPetScreen = lazyScreen(() =>
  import('@/screens/floating/FloatingPetScreen').then((file) => file.FloatingPetScreen),
);
export const FloatingPetHubScreen = lazyScreen(() =>
  import('@/screens/floating/FloatingPetHubScreen').then((file) => file.FloatingPetHubScreen),
);
export const WeatherCareSettingsScreen = lazyScreen(() =>
  import('@/screens/weather/WeatherCareSettingsScreen').then((file) => file.WeatherCareSettingsScreen),
);
export const WeatherSettingsScreen = lazyScreen(() =>
  import('@/screens/weather/WeatherSettingsScreen').then((file) => file.WeatherSettingsScreen),
);
export const MipoHouseScreen = lazyScreen(() =>
  import('@/screens/pet/MipoHouseScreen').then((file) => file.MipoHouseScreen),
);
export const MipoWardrobeScreen = lazyScreen(() =>
  import('@/screens/pet/MipoWardrobeScreen').then((file) => file.MipoWardrobeScreen),
);
export const FeedbackScreen = lazyScreen(() =>
  import('@/screens/settings/FeedbackScreen').then((file) => file.FeedbackScreen),
);
export const GameCenterScreen = lazyScreen(() =>
  import('@/screens/games/GameCenterScreen').then((file) => file.GameCenterScreen),
);
export const GameShellScreen = lazyScreen(() =>
  import('@/screens/games/GameShellScreen').then((file) => file.GameShellScreen),
);
export const MemoryReviewScreen = lazyScreen(() =>
  import('@/screens/review/MemoryReviewScreen').then((file) => file.MemoryReviewScreen),
);
export const MemoryCardsScreen = lazyScreen(() =>
  import('@/screens/review/MemoryCardsScreen').then((file) => file.MemoryCardsScreen),
);
export const PersonalLearningContentScreen = lazyScreen(() =>
  import('@/screens/studyContent/PersonalLearningContentScreen').then((file) => file.PersonalLearningContentScreen),
);
export const FlashcardLearningScreen = lazyScreen(() =>
  import('@/screens/words/FlashcardLearningScreen').then((file) => file.FlashcardLearningScreen),
);
export const SpeechSettingsScreen = lazyScreen(() =>
  import('@/screens/speech/SpeechSettingsScreen').then((file) => file.SpeechSettingsScreen),
);
export const AiKeySettingsScreen = lazyScreen(() =>
  import('@/screens/ai/AiKeySettingsScreen').then((file) => file.AiKeySettingsScreen),
);
export const MipoGardenScreen = lazyScreen(() =>
  import('@/screens/focus/MipoGardenScreen').then((file) => file.MipoGardenScreen),
);
export const DrugCardScreen = lazyScreen(() =>
  import('@/screens/clinicalTools/DrugCardScreen').then((file) => file.DrugCardScreen),
);
export const DiagramLibraryScreen = lazyScreen(() =>
  import('@/screens/diagrams/DiagramLibraryScreen').then((file) => file.DiagramLibraryScreen),
);
export const DiagramStudioScreen = lazyScreen(() =>
  import('@/screens/diagrams/DiagramStudioScreen').then((file) => file.DiagramStudioScreen),
);
export const DiagramViewerScreen = lazyScreen(() =>
  import('@/screens/diagrams/DiagramViewerScreen').then((file) => file.DiagramViewerScreen),
);
export const ForgettingCurveScreen = lazyScreen(() =>
  import('@/screens/review/ForgettingCurveScreen').then((file) => file.ForgettingCurveScreen),
);
export const ClinicalCasesScreen = lazyScreen(() =>
  import('@/screens/clinicalCases/ClinicalCasesScreen').then((file) => file.ClinicalCasesScreen),
);
export const ClinicalArchivedCasesScreen = lazyScreen(() =>
  import('@/screens/clinicalCases/ClinicalArchivedCasesScreen').then((file) => file.ClinicalArchivedCasesScreen),
);
export const ClinicalCaseScreen = lazyScreen(() =>
  import('@/screens/clinicalCases/ClinicalCaseScreen').then((file) => file.ClinicalCaseScreen),
);
export const ClinicalDocumentScreen = lazyScreen(() =>
  import('@/screens/clinicalCases/ClinicalDocumentScreen').then((file) => file.ClinicalDocumentScreen),
);
export const ClinicalProofreadScreen = lazyScreen(() =>
  import('@/screens/clinicalCases/ClinicalProofreadScreen').then((file) => file.ClinicalProofreadScreen),
);
export const KnowledgeTreeScreen = lazyScreen(() =>
  import('@/screens/review/KnowledgeTreeScreen').then((file) => file.KnowledgeTreeScreen),
);
export const FocusScreen = lazyScreen(() => import('@/screens/focus/FocusScreen').then((file) => file.FocusScreen));
export const FootprintCompanionProfileScreen = lazyScreen(() =>
  import('@/screens/footprint/FootprintCompanionProfileScreen').then((file) => file.FootprintCompanionProfileScreen),
);
export const AchievementsScreen = lazyScreen(() =>
  import('@/screens/achievements/AchievementsScreen').then((file) => file.AchievementsScreen),
);
export const ClinicalToolsScreen = lazyScreen(() =>
  import('@/screens/clinicalTools/ClinicalToolsScreen').then((file) => file.ClinicalToolsScreen),
);
export const ClinicalCategoryScreen = lazyScreen(() =>
  import('@/screens/clinicalTools/ClinicalCategoryScreen').then((file) => file.ClinicalCategoryScreen),
);
export const ClinicalToolDetailScreen = lazyScreen(() =>
  import('@/screens/clinicalTools/ClinicalToolDetailScreen').then((file) => file.ClinicalToolDetailScreen),
);
export const TemplateCompanionScreen = lazyScreen(() =>
  import('@/screens/chat/TemplateCompanionScreen').then((file) => file.TemplateCompanionScreen),
);
export const BookkeepingScreen = lazyScreen(() =>
  import('@/screens/bookkeeping/BookkeepingScreen').then((file) => file.BookkeepingScreen),
);
export const CollectionsScreen = lazyScreen(() =>
  import('@/screens/notes/CollectionsScreen').then((file) => file.CollectionsScreen),
);
export const ScheduleScreen = lazyScreen(() =>
  import('@/screens/tasks/ScheduleScreen').then((file) => file.ScheduleScreen),
);
export const LearningGoalsScreen = lazyScreen(() =>
  import('@/screens/learning/LearningGoalsScreen').then((file) => file.LearningGoalsScreen),
);
export const HomeWidgetSettingsScreen = lazyScreen(() =>
  import('@/screens/widgets/HomeWidgetSettingsScreen').then((file) => file.HomeWidgetSettingsScreen),
);
export const CommunicationBoardScreen = lazyScreen(() =>
  import('@/screens/communication/CommunicationBoardScreen').then((file) => file.CommunicationBoardScreen),
);
export const FiveMovementsSixQiScreen = lazyScreen(() =>
  import('@/screens/qi/FiveMovementsSixQiScreen').then((file) => file.FiveMovementsSixQiScreen),
);
export const PersonalityExplorationScreen = lazyScreen(() =>
  import('@/screens/personality/PersonalityExplorationScreen').then((file) => file.PersonalityExplorationScreen),
);
export const PersonalStudyPackScreen = lazyScreen(() =>
  import('@/screens/studyContent/PersonalStudyPackScreen').then((file) => file.PersonalStudyPackScreen),
);
export const DocumentWorkshopScreen = lazyScreen(() =>
  import('@/screens/documents/DocumentWorkshopScreen').then((file) => file.DocumentWorkshopScreen),
);
export const NotesShelfScreen = lazyScreen(() =>
  import('@/screens/notes/NotesShelfScreen').then((file) => file.NotesShelfScreen),
);
export const NoteEditorScreen = lazyScreen(() =>
  import('@/screens/notes/NoteEditorScreen').then((file) => file.NoteEditorScreen),
);
export const NotesTrashScreen = lazyScreen(() =>
  import('@/screens/notes/NotesTrashScreen').then((file) => file.NotesTrashScreen),
);
