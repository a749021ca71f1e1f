// Copies the SVG files for the icon names: icons as "<name>.svg", feature pictures as "<name>-40.svg".
import { mkdir, readFile, rm, writeFile } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';

const folder = new URL('../web-components/tembra/foundation/icons/', import.meta.url);
const symbols = new URL('../node_modules/@material-symbols/svg-400/rounded/', import.meta.url);
/** In the folder of the library's scripts, where its elements look for icons. */
const output = new URL('../web-components/dist/tembra/svg/', import.meta.url);

/** The SVG file for a name: a symbol of the icon set, or our own drawing if it is given as a path. */
async function read(name, drawing) {
  const file = drawing.startsWith('./') ? new URL(drawing, folder) : new URL(`${drawing}.svg`, symbols);
  try {
    return await readFile(file, 'utf8');
  } catch {
    throw new Error(`The icon "${name}" names the drawing "${drawing}", which does not exist. See icons.json.`);
  }
}

const shapes = svg => svg.slice(svg.indexOf('>') + 1, svg.lastIndexOf('</svg>'));
const symbol = content =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 -960 960 960" fill="currentColor">${content}</svg>`;

export async function buildIcons() {
  const { icons, features } = JSON.parse(await readFile(new URL('icons.json', folder), 'utf8'));
  const files = await Promise.all([
    ...Object.entries(icons).map(async ([name, drawing]) => {
      const svg = await read(name, drawing);
      return [`${name}.svg`, drawing.startsWith('./') ? svg : symbol(shapes(svg))];
    }),
    // Feature pictures have two tones: the filled symbol is visible through its outline.
    ...Object.entries(features).map(async ([name, drawing]) => {
      const [outline, filled] = await Promise.all([read(name, drawing), read(name, `${drawing}-fill`)]);
      return [`${name}-40.svg`, symbol(`<g opacity=".25">${shapes(filled)}</g>${shapes(outline)}`)];
    }),
  ]);

  await rm(output, { recursive: true, force: true });
  await mkdir(output, { recursive: true });
  await Promise.all(files.map(([name, svg]) => writeFile(new URL(name, output), svg)));
}

if (process.argv[1] === fileURLToPath(import.meta.url)) await buildIcons();
