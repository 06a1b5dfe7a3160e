import { useNavigation, useRoute } from '@react-navigation/native';
import { TAB_ROUTES } from '@/navigation/routes';
import { Button } from './ui/Button';

/** The way back from a page that has no header. A tab needs none. */
export function PageBackButton() {
  const navigation = useNavigation();
  const { name } = useRoute();
  const isTab = (TAB_ROUTES as readonly string[]).includes(name);
  if (isTab || !navigation.canGoBack()) return null;
  return <Button label="返回" onPress={navigation.goBack} style={{ alignSelf: 'center', minWidth: 120 }} />;
}
