/*
 * Checks that each flag that shows one of these pages in the menu also belongs to one of its
 * products.
 */
import { pageRegistry } from '@frame/navigation/page-registry';
import { TIME_PRODUCT_FLAGS } from './time-products';

test.each(Object.entries(TIME_PRODUCT_FLAGS))(
  '%s shows a product to everybody who finds it in the menu',
  (page, flags) => {
    const inMenu = pageRegistry.find(({ id }) => id === page)?.featureFlags?.hasAny;
    expect(Object.values(flags).flat()).toEqual(expect.arrayContaining([...inMenu!]));
  },
);
