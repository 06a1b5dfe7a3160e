// Everything that an account leaves on the device, one line each. A deleted account loses all of it, also when the app
// dies half way.
export { ownKeyData } from '@/ai/byokKeyStore';
export { screenSnapshotData } from '@/cache/screenSnapshots';
export { chatDraftData } from '@/chat/draft';
export { sentImageData } from '@/chat/sentImages';
export { dockPreferenceData } from '@/components/dock/DockPreferenceProvider';
export { lastKnownThemeData } from '@/components/ui/themeCache';
export { practiceAnswerData } from '@/exam/practiceAnswerSync';
export { examSessionData } from '@/exam/sessionKeys';
export { userDataExportData } from '@/export/userData';
export { featureDiscoveryData } from '@/features/discovery';
export { featureHubData } from '@/features/hub';
export { quickToolsData } from '@/features/quickTools';
export { activityReadData } from '@/footprint/activityWatch';
export { footprintDraftData } from '@/footprint/drafts';
export { footprintShareData } from '@/footprint/shareCache';
export { companionBackgroundData } from '@/home/companionBackgrounds';
export { unsentNoteData } from '@/notes/unsentNotes';
export { alarmCompletionData } from '@/notifications/alarmCompletions';
export { receiptReminderData } from '@/notifications/receiptReminders';
export { reminderPrefsData } from '@/notifications/reminderPrefs';
export { emailNudgeData } from '@/onboarding/emailNudge';
export { featureGuideData } from '@/onboarding/featureGuideSeen';
export { petCatalogData } from '@/pet/catalogRepository';
export { calendarFileData } from '@/schedule/calendarFile';
export { speechSettingsData } from '@/speech/speechSettings';
export { wordLearningData } from '@/words/learningAccount';
