const SPECIAL: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

export function escapeHtml(text: string): string {
  return text.replace(/[&<>"']/g, character => SPECIAL[character]!);
}

const STYLE = `
  :root { --accent: #005151; font: 16px/1.5 'Noto Sans', system-ui, sans-serif; color: #1c1c1e; background: #f3f5f5; }
  * { box-sizing: border-box; }
  body { margin: 0; min-height: 100vh; padding: max(24px, 8vh) 16px 24px; }
  main { max-width: 400px; margin: 0 auto; padding: 28px 24px 32px; background: #fff; border-radius: 16px;
    box-shadow: 0 1px 3px rgb(0 0 0 / 12%); }
  h1 { margin: 0 0 4px; font-size: 1.5rem; line-height: 1.25; }
  p { margin: 0 0 20px; color: #4a5152; }
  label { display: block; margin: 16px 0 6px; font-weight: 600; }
  input { width: 100%; height: 48px; padding: 0 12px; font: inherit; color: inherit; background: #fff;
    border: 1px solid #6d7677; border-radius: 8px; }
  input[aria-invalid='true'] { border-color: #b3261e; }
  button, .button { display: flex; align-items: center; justify-content: center; width: 100%; min-height: 48px;
    margin-top: 28px; padding: 8px 16px; font: inherit; font-weight: 600; color: #fff; text-decoration: none;
    background: var(--accent); border: 0; border-radius: 24px; cursor: pointer; }
  a { color: var(--accent); }
  li { padding: 12px 0; border-bottom: 1px solid #dfe3e3; }
  ul { margin: 0; padding: 0; list-style: none; }
  :focus-visible { outline: 3px solid var(--accent); outline-offset: 2px; }
  .error { margin: 0 0 8px; padding: 12px; color: #8c1d18; background: #fceeee; border-radius: 8px; }
`;

/** A simple HTML page. `body` is HTML, so the caller must escape all user input in it. */
export function page(title: string, body: string, { accent = '#005151', language = 'en' } = {}): string {
  return `<!doctype html>
<html lang="${language}">
  <head>
    <meta charset="utf-8">
    <meta name="viewport" content="width=device-width, initial-scale=1">
    <title>${escapeHtml(title)}</title>
    <style>${STYLE}</style>
  </head>
  <body style="--accent: ${escapeHtml(accent)}">
    <main>${body}</main>
  </body>
</html>
`;
}

export interface SignInForm {
  company: string;
  accent?: string;
  action: string;
  userName?: string;
  /** Set after a wrong user name or password. */
  refused?: boolean;
}

export function signInPage({ company, accent, action, userName = '', refused = false }: SignInForm): string {
  const invalid = refused ? ' aria-invalid="true" aria-describedby="error"' : '';
  const focusOn = (field: boolean) => (field ? ' autofocus' : '');
  return page(
    `${refused ? 'Error: ' : ''}Sign in to ${company}`,
    `
      <h1>${escapeHtml(company)}</h1>
      <p>Sign in with your work account.</p>
      ${refused ? '<div class="error" id="error" role="alert">The user name or password is wrong. Try again.</div>' : ''}
      <form method="post" action="${escapeHtml(action)}">
        <label for="userName">User name</label>
        <input id="userName" name="userName" value="${escapeHtml(userName)}" autocomplete="username" autocapitalize="none"
          autocorrect="off" spellcheck="false" required${invalid}${focusOn(!userName)}>
        <label for="password">Password</label>
        <input id="password" name="password" type="password" autocomplete="current-password" required${invalid}${focusOn(!!userName)}>
        <button type="submit">Sign in</button>
      </form>`,
    { accent },
  );
}
