/*
 * Fills the learning tab with one view at a time, picked from the state that useLearningTab keeps,
 * and draws the practice notice and the dialog after it. A running session comes first; otherwise
 * the screen name decides, and a name without a case of its own leads home. Away from the catalog
 * screen the dock is hidden and back goes through tab.goBack.
 */
import { useIsFocused } from '@react-navigation/native';
import { useEffect } from 'react';
import { useAppDialog, useBackCloses } from '@/components/ui';
import { useDockVisibility } from '@/navigation/DockVisibilityProvider';
import { ExamSessionView } from '../exam/ExamSessionView';
import { KnowledgeCardLibrary } from './cards/KnowledgeCardLibrary';
import { LearningHome } from './tab/LearningHome';
import { PracticeSetup } from './tab/PracticeSetup';
import { useLearningTab } from './tab/useLearningTab';
import { WrongBook } from './tab/WrongBook';

/** The learning tab: what comes next, what to practise, and the sessions that run within it. */
export function ExamScreen() {
  const dialog = useAppDialog();
  const tab = useLearningTab(dialog);
  const { s, session, practiceNotice, dispatch } = tab.host;
  const isHome = s.screen === 'catalog';
  useDockAway(!isHome);
  useBackCloses(!isHome, tab.goBack);

  const toHome = () => dispatch({ type: 'SET_SCREEN', screen: 'catalog' });
  function content() {
    // Checked before the screen name, so a session covers whichever screen it was started from.
    if (session) return <ExamSessionView session={session} />;
    switch (s.screen) {
      case 'wrong':
        return <WrongBook catalog={s.catalog} examType={s.examType} onRedo={tab.host.startRedo} onBack={toHome} />;
      case 'setup':
        return <PracticeSetup tab={tab} onBack={toHome} />;
      case 'cards':
        if (tab.library.cards) {
          const { cards } = tab.library;
          return (
            <KnowledgeCardLibrary
              library={tab.library}
              cards={cards}
              catalog={s.catalog}
              dialog={dialog}
              onBack={toHome}
            />
          );
        }
        // Reached while the library has no cards yet: content() then returns undefined, which
        // React draws as nothing.
        break;
      default:
        return <LearningHome tab={tab} dialog={dialog} />;
    }
  }
  return (
    <>
      {content()}
      {practiceNotice}
      {dialog.dialog}
    </>
  );
}

/** Within a session, or on the way to one, the tabs would only be in the way. */
function useDockAway(away: boolean) {
  const focused = useIsFocused();
  const { setHidden } = useDockVisibility();
  // Focus counts too, because a tab can stay mounted when the user leaves it. Losing focus turns
  // this false, and the effect's cleanup brings the dock back for the next screen.
  const hidden = focused && away;
  useEffect(() => {
    if (!hidden) return;
    setHidden('study-detail', true);
    return () => setHidden('study-detail', false);
  }, [hidden, setHidden]);
}
