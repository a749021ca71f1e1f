/** By these classes the carousel's slider engine finds its own navigation buttons. */
export const SLIDER_NEXT_CLASS = 'swiper-button-next';
export const SLIDER_PREVIOUS_CLASS = 'swiper-button-prev';
