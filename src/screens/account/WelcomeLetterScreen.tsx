import { type NavigationProp, StackActions, useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import type { RootStackParamList } from '@/navigation/routes';
import { WelcomeLetterReader } from './WelcomeLetter';

/** The letter as a page of the app. */
export function WelcomeLetterScreen() {
  const navigation = useNavigation<NavigationProp<RootStackParamList>>();
  const leaving = useRef(false);
  return (
    <WelcomeLetterReader
      onClose={() => {
        if (leaving.current) return;
        leaving.current = true;
        closeWelcomeLetter(navigation);
      }}
    />
  );
}

/** Back to where the reader came from; where there is nothing to go back to, the about page takes the letter's place. */
function closeWelcomeLetter(navigation: Pick<NavigationProp<RootStackParamList>, 'canGoBack' | 'goBack' | 'dispatch'>) {
  if (navigation.canGoBack()) navigation.goBack();
  else navigation.dispatch(StackActions.replace('关于'));
}
