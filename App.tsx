import { SafeAreaProvider } from 'react-native-safe-area-context';
import { AppThemeProvider } from '@/components/ui/ThemeProvider';
import { Root } from './Root';

export function App() {
  return (
    <SafeAreaProvider>
      <AppThemeProvider>
        <Root />
      </AppThemeProvider>
    </SafeAreaProvider>
  );
}
