import { byId, onClick, onDeviceReady } from './shared/dom';
import { DevServers, isRealUrl } from './shared/servers';

const field = byId<HTMLInputElement>('serverUrl');
field.value = DevServers.workforce;

function runUrl(): void {
  if (isRealUrl(field.value)) location.href = field.value;
  else alert('That url is junk.');
}

onDeviceReady(() => {
  onClick('serverRun', runUrl);
  onClick('google', () => (location.href = DevServers.search));
});
