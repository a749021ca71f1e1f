export const byId = <Found extends HTMLElement = HTMLElement>(id: string) => document.getElementById(id) as Found;

export const onClick = (id: string, run: () => unknown): void =>
  byId(id).addEventListener('click', event => {
    event.preventDefault();
    run();
  });

/** Whether the phone's plug-ins are available. Never true in a plain browser. */
export const onDeviceReady = (run: () => void): void => document.addEventListener('deviceready', run, { once: true });
