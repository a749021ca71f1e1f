export const byId = <Found extends HTMLElement = HTMLElement>(id: string) => document.getElementById(id) as Found;

export const onClick = (id: string, run: () => unknown): void =>
  byId(id).addEventListener('click', event => {
    event.preventDefault();
    run();
  });

/** The phone's plug-in layer is there. Never in a plain browser. */
export const onDeviceReady = (run: () => void): void => document.addEventListener('deviceready', run, { once: true });
