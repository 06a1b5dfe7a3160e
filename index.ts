import '@/shell/prepareProcess';
import { startApp } from '@/native/startApp';
import { App } from './App';

startApp(App);
