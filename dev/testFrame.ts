import { onClick } from './shared/dom';
import { DevServers } from './shared/servers';

function handleButtonClick(url: string): void {
  console.log('spawned from iframe.');
  window.parent.dispatchEvent(new CustomEvent('HCM', { detail: { url } }));
}

onClick('pdf', () => handleButtonClick(`${DevServers.sampleFiles}/pdf/Sample-pdf-5mb.pdf`));
onClick('excel', () => handleButtonClick(`${DevServers.sampleFiles}/xls/Sample-Spreadsheet-10-rows.xls`));
