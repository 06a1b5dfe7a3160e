import { useNavigation, useRoute } from '@react-navigation/native';
import { Button } from '@/components/ui';
import { TAB_ROUTES } from '@/navigation/routes';

/** The way back from a page that has no header. A tab needs none. */
export function PageBackButton() {
  const navigation = useNavigation();
  const { name } = useRoute();
  const isTab = (TAB_ROUTES as readonly string[]).includes(name);
  if (isTab || !navigation.canGoBack()) return null;
  return <Button label="返回" onPress={navigation.goBack} style={{ alignSelf: 'center', minWidth: 120 }} />;
}
