import {
  EMBEDDED_PARAMETER,
  FULL_BACK_NAVIGATION,
  PZR_FILE_EXPORT_ACTION,
  PZR_UNIVERSAL_LINK_ACTION,
} from '@tovira/time/workforce/workforce-frame-api';

/** The workforce product's part of the window messages. It communicates only with the app that has embedded it. */
export const frameScript = (firstMessage: 'handlerReady' | 'reStartSession') => `<script type="module">
  const app = location.ancestorOrigins?.[0] ?? new URL(document.referrer).origin;
  if (!/^https?:\\/\\/([a-z0-9-]+\\.)*localhost(:\\d+)?$/.test(app)) throw new Error('Framed by a stranger.');
  const main = document.querySelector('main');
  const start = location.pathname;
  const waiting = new Map();
  let shown = start;
  let isPunching = false;
  let requests = 0;

  // With braces: if the call were returned, the message would seem to come from the parent itself in Safari.
  const tell = (action, fields) => { parent.postMessage({ action, source: 'velquist', ...fields }, app); };
  const ask = action => new Promise(resolve => {
    const requestId = 'frame-' + ++requests;
    waiting.set(requestId, resolve);
    tell(action, { requestId });
  });
  const post = (path, body) =>
    fetch(path, { method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify(body) });
  const say = text => (main.querySelector('[role=status]').textContent = text);
  const read = async path => (await fetch(path)).json();

  async function show(path) {
    const answer = await fetch(path + '?${EMBEDDED_PARAMETER}=true');
    const next = new DOMParser().parseFromString(await answer.text(), 'text/html');
    if (!next.querySelector('main [role=status]')) return tell('reStartSession');
    main.replaceChildren(...next.querySelector('main').children);
    shown = path;
    tell('setTitle', { title: (document.title = next.title) });
    return true;
  }

  const ANSWERS = {
    login: async ({ idToken }) => (await post('/embedded/login', { idToken })).ok,
    logout: async () => (await post('/user/logout', {})).ok,
    async goBack({ previousUrl }) {
      if (isPunching) return { cancel: true };
      await show(previousUrl || start);
      return { cancel: false };
    },
    doUnload: () => ({ cancel: isPunching }),
    async apiCalls({ apiPayload: { server, endpoint, method, headers, bodyData } }) {
      const address = new URL(endpoint, server);
      if (address.origin !== location.origin) return { status: false };
      const answer = await fetch(address, { method, headers: JSON.parse(headers ?? '{}'), body: bodyData });
      return { status: answer.ok, payload: await answer.json() };
    },
  };

  const BUTTONS = {
    async punch() {
      if (isPunching) return;
      isPunching = true;
      try {
        const { isBiometricAuthAvailable, result } = await ask('challengeBiometrics');
        if (isBiometricAuthAvailable && !result) return say('Not punched: we could not tell that it is you.');
        const { ssid } = await ask('getWifiInformation');
        const mayLocate = (await ask('isGeoAvailable')).result || (await ask('requestLocationPermission')).result;
        const { coordinates } = mayLocate ? await ask('getGeoCoordinates') : {};
        if (!(await post('/embedded/punch', { location: coordinates ?? undefined })).ok) return say('Not punched.');
        await show(shown);
        say('Punched' + (ssid ? ' on the network ' + ssid : '') + (coordinates ? '.' : ', without a location.'));
        tell('log', { level: 'info', message: 'Punch recorded' });
      } finally {
        isPunching = false;
      }
    },
    async scan() {
      const { scanResult, error } = await ask('scan');
      say(scanResult?.text ? 'Scanned: ' + scanResult.text : (error ?? 'Nothing was scanned.'));
    },
    export: async () => tell('${PZR_FILE_EXPORT_ACTION}', { data: await read('/embedded/export') }),
    map: async () => tell('launchNativeMap', { data: await read('/embedded/map') }),
    async messages() {
      const { communicationsConfig: config } = await read('/embedded/startup');
      tell('${PZR_UNIVERSAL_LINK_ACTION}', { data: { ...config, deeplink: config.vanityUrl + '/chats' } });
    },
  };

  addEventListener('message', async ({ source, origin, data }) => {
    if (source !== parent || origin !== app) return;
    if (waiting.has(data.requestId)) return waiting.get(data.requestId)(data), waiting.delete(data.requestId);
    if (!Object.hasOwn(ANSWERS, data.action)) return;
    const result = await Promise.resolve(ANSWERS[data.action](data)).catch(() => false);
    tell(data.action + 'Response', { requestId: data.requestId, result });
  });

  main.addEventListener('click', async event => {
    const { pathname, dataset } = event.target.closest('a, button') ?? {};
    if (!dataset) return;
    event.preventDefault();
    try {
      if (dataset.action) await BUTTONS[dataset.action]();
      else if (await show(pathname)) tell('navigateForward', { url: pathname });
    } catch {
      say('That did not work. Try again.');
    }
  });

  tell('${firstMessage}', { capabilities: ['${FULL_BACK_NAVIGATION}'] });
  if (document.title) tell('setTitle', { title: document.title });
</script>`;
