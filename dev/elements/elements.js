/**
 * Fetches the examples, builds a section for each element and filters the sections by name,
 * keeping the filter in the address's hash.
 */
const place = document.getElementById('examples');
const filter = document.getElementById('filter');

const answer = await fetch('/web-components/dist/examples.json');
const sections = (await answer.json()).map(({ element, markup }) => {
  const section = document.createElement('section');
  section.id = element;
  section.innerHTML = `<h2>${element}</h2>${markup}`;
  return section;
});
place.append(...sections);

function show() {
  for (const section of sections) section.hidden = !section.id.includes(filter.value.trim().toLowerCase());
  // The space is trimmed when read as an address, which leaves the current one without its hash.
  history.replaceState(null, '', filter.value ? `#${filter.value}` : ' ');
}

filter.value = decodeURIComponent(location.hash.slice(1));
filter.addEventListener('input', show);
show();
