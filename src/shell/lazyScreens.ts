/*
 * Turns a table of dynamic imports into a table of components that can be rendered before their
 * code has arrived. Building the table runs `lazyScreen` once for every entry while this module
 * loads, which hands out the timing numbers but starts no import. The import runs later, when a
 * mounted screen asks its source to load, and the export named like the key is then picked out of
 * the module. The types tie key, file and export together, so a mismatch shows up when compiling
 * rather than on the first visit.
 */
import { lazyScreen, type Screen } from './lazyScreen';

/**
 * Every screen that is loaded on its first visit, under the name that its file exports. The order gives the numbers of the
 * timing log, so new ones go to the end. A screen is built in its own file; this table needs no change for it.
 */
export const lazyScreens = lazily({
  // On a first visit the wrapper finds nothing loaded and draws the skeleton, then calls this
  // function once the app is idle or after 300 ms at the latest. The module's `ChatScreen` export
  // is kept in the wrapper's source, so later visits render it straight away. The path is spelled
  // out as a literal in the entry because bundlers find the files to split off by reading it; a
  // path put together from the key would not be found.
  ChatScreen: () => import('@/screens/chat/ChatScreen'),
  // If the counter stood at n when the table was built, `ChatScreen` got n and this one n + 1.
  FootprintScreen: () => import('@/screens/footprint/FootprintScreen'),
  FootprintDetailScreen: () => import('@/screens/footprint/FootprintDetailScreen'),
  FootprintStickerCollectionScreen: () => import('@/screens/footprint/FootprintStickerCollectionScreen'),
  FootprintRecapScreen: () => import('@/screens/footprint/FootprintRecapScreen'),
  FootprintOceanMailboxScreen: () => import('@/screens/footprint/FootprintOceanMailboxScreen'),
  TasksScreen: () => import('@/screens/tasks/TasksScreen'),
  // The folder plays no part in the lookup. What has to agree is the key and the name of the
  // export, so a screen can move to another folder with just its path changed here.
  MemoryScreen: () => import('@/screens/chat/MemoryScreen'),
  SettingsScreen: () => import('@/screens/settings/SettingsScreen'),
  ExamScreen: () => import('@/screens/learning/ExamScreen'),
  MockExamScreen: () => import('@/screens/exam/MockExamScreen'),
  MemorizeScreen: () => import('@/screens/exam/MemorizeScreen'),
  CareerScreen: () => import('@/screens/learning/CareerScreen'),
  PreferencesScreen: () => import('@/screens/settings/PreferencesScreen'),
  ReminderSettingsScreen: () => import('@/screens/reminders/ReminderSettingsScreen'),
  AboutScreen: () => import('@/screens/settings/AboutScreen'),
  PrivacyDataScreen: () => import('@/screens/settings/PrivacyDataScreen'),
  FloatingPetScreen: () => import('@/screens/floating/FloatingPetScreen'),
  FloatingPetHubScreen: () => import('@/screens/floating/FloatingPetHubScreen'),
  WeatherCareSettingsScreen: () => import('@/screens/weather/WeatherCareSettingsScreen'),
  WeatherSettingsScreen: () => import('@/screens/weather/WeatherSettingsScreen'),
  MipoHouseScreen: () => import('@/screens/pet/MipoHouseScreen'),
  MipoWardrobeScreen: () => import('@/screens/pet/MipoWardrobeScreen'),
  FeedbackScreen: () => import('@/screens/settings/FeedbackScreen'),
  GameCenterScreen: () => import('@/screens/games/GameCenterScreen'),
  GameShellScreen: () => import('@/screens/games/GameShellScreen'),
  MemoryReviewScreen: () => import('@/screens/review/MemoryReviewScreen'),
  MemoryCardsScreen: () => import('@/screens/review/MemoryCardsScreen'),
  PersonalLearningContentScreen: () => import('@/screens/studyContent/PersonalLearningContentScreen'),
  FlashcardLearningScreen: () => import('@/screens/words/FlashcardLearningScreen'),
  SpeechSettingsScreen: () => import('@/screens/speech/SpeechSettingsScreen'),
  AiKeySettingsScreen: () => import('@/screens/ai/AiKeySettingsScreen'),
  MipoGardenScreen: () => import('@/screens/focus/MipoGardenScreen'),
  DrugCardScreen: () => import('@/screens/clinicalTools/DrugCardScreen'),
  DiagramLibraryScreen: () => import('@/screens/diagrams/DiagramLibraryScreen'),
  DiagramStudioScreen: () => import('@/screens/diagrams/DiagramStudioScreen'),
  DiagramViewerScreen: () => import('@/screens/diagrams/DiagramViewerScreen'),
  ForgettingCurveScreen: () => import('@/screens/review/ForgettingCurveScreen'),
  ClinicalCasesScreen: () => import('@/screens/clinicalCases/ClinicalCasesScreen'),
  ClinicalArchivedCasesScreen: () => import('@/screens/clinicalCases/ClinicalArchivedCasesScreen'),
  ClinicalCaseScreen: () => import('@/screens/clinicalCases/ClinicalCaseScreen'),
  ClinicalDocumentScreen: () => import('@/screens/clinicalCases/ClinicalDocumentScreen'),
  ClinicalProofreadScreen: () => import('@/screens/clinicalCases/ClinicalProofreadScreen'),
  KnowledgeTreeScreen: () => import('@/screens/review/KnowledgeTreeScreen'),
  FocusScreen: () => import('@/screens/focus/FocusScreen'),
  FootprintCompanionProfileScreen: () => import('@/screens/footprint/FootprintCompanionProfileScreen'),
  AchievementsScreen: () => import('@/screens/achievements/AchievementsScreen'),
  ClinicalToolsScreen: () => import('@/screens/clinicalTools/ClinicalToolsScreen'),
  ClinicalCategoryScreen: () => import('@/screens/clinicalTools/ClinicalCategoryScreen'),
  ClinicalToolDetailScreen: () => import('@/screens/clinicalTools/ClinicalToolDetailScreen'),
  TemplateCompanionScreen: () => import('@/screens/chat/TemplateCompanionScreen'),
  BookkeepingScreen: () => import('@/screens/bookkeeping/BookkeepingScreen'),
  CollectionsScreen: () => import('@/screens/notes/CollectionsScreen'),
  ScheduleScreen: () => import('@/screens/schedule/ScheduleScreen'),
  LearningGoalsScreen: () => import('@/screens/learning/LearningGoalsScreen'),
  HomeWidgetSettingsScreen: () => import('@/screens/widgets/HomeWidgetSettingsScreen'),
  CommunicationBoardScreen: () => import('@/screens/communication/CommunicationBoardScreen'),
  FiveMovementsSixQiScreen: () => import('@/screens/qi/FiveMovementsSixQiScreen'),
  PersonalityExplorationScreen: () => import('@/screens/personality/PersonalityExplorationScreen'),
  PersonalStudyPackScreen: () => import('@/screens/studyContent/PersonalStudyPackScreen'),
  DocumentWorkshopScreen: () => import('@/screens/documents/DocumentWorkshopScreen'),
  NotesShelfScreen: () => import('@/screens/notes/NotesShelfScreen'),
  NoteEditorScreen: () => import('@/screens/notes/NoteEditorScreen'),
  // Swapping this entry with the one above would swap their two numbers in the timing log, though
  // both would still load the same code.
  NotesTrashScreen: () => import('@/screens/notes/NotesTrashScreen'),
});

/** A table of files, each with the screen that it is listed under. */
function lazily<Name extends string>(files: { [Key in Name]: () => Promise<{ [Exported in Key]: Screen }> }) {
  // `lazyScreens` calls this function from further up while the module is still loading. That
  // works because a function declaration is hoisted; a `const` arrow in its place would throw
  // there. `Object.keys` keeps the order of writing for names like these, which is what makes the
  // numbering follow the table.
  const names = Object.keys(files) as Name[];
  // `lazyScreen` runs at once for every name, but the import sits inside the arrow and waits for a
  // visit. If it rejects, the source stays empty and the wrapper shows its error view, from which
  // the user can try again.
  const screens = names.map((name) => [name, lazyScreen(async () => (await files[name]())[name])]);
  // `Object.fromEntries` forgets which keys there were. The cast brings them back, so a misspelled
  // screen name fails to compile instead of being undefined at run time.
  return Object.fromEntries(screens) as Record<Name, Screen>;
}
