/**
 * Shows an example of each fetched element and filters them by name. The sections are appended
 * before the filter first runs, because it goes through the children of the page's container. The
 * hash supplies the first filter and follows later input, so a reload keeps it.
 */
interface Example {
  element: string;
  markup: string;
}

const place = document.getElementById('examples') as HTMLElement;
const filter = document.getElementById('filter') as HTMLInputElement;

function sectionFor({ element, markup }: Example): HTMLElement {
  const section = document.createElement('section');
  section.id = element;
  // Created this way, scripts in the example's HTML run.
  section.append(document.createRange().createContextualFragment(`<h2>${element}</h2>${markup}`));
  return section;
}

function applyFilter(): void {
  const wanted = filter.value.trim().toLowerCase();
  // Any part of the name matches: `but` keeps `zuv-button`.
  for (const section of place.children) (section as HTMLElement).hidden = !section.id.includes(wanted);
  // Replacing the history entry keeps typing from adding steps to the Back button.
  history.replaceState(null, '', wanted ? `#${wanted}` : location.pathname);
}

async function showExamples(): Promise<void> {
  // The elements use the browser's language.
  document.querySelector('zuv-tembra-shell')?.setAttribute('language', navigator.language);
  const answer = await fetch('/web-components/dist/examples.json');
  place.append(...((await answer.json()) as Example[]).map(sectionFor));
  filter.value = location.hash.slice(1);
  filter.addEventListener('input', applyFilter);
  applyFilter();
}

void showExamples();
