/*
 * Serves the pet's routes: showing it, caring for it, dressing it and naming it. The POST handlers
 * read what was asked from the body first and then work on the pet in a callback to `pets.change`,
 * which hands over the pet and a time. The pet that `change` returns is turned into the answer.
 * What an action does to the pet is left to the imported `actions`; the routes only choose the
 * action and its argument.
 */
import { badRequest } from '../errors';
import type { Call, Family } from '../family';
import { avatar, optional, text } from '../input';
import { actions, type Pet, pay } from '../pet/care';
import { catalogAnswer, createPets, petAnswer, petTables, renameCost } from '../pet/record';

/**
 * Gives back a reader instead of a value, so that a route can name its field when it is registered
 * and `act` can run the reader once there is a call.
 */
const read = (key: string) => (call: Call) => text(call.body, key, { max: 64 });

/** The pet, its care and its wardrobe. */
export default {
  name: 'pet',
  migrations: [petTables],
  routes(route, { db, now }) {
    const pets = createPets(db, now);

    // Reading goes through `change` too, with no callback, so it starts from the same pet as the
    // changing routes.
    route('GET', '/pet', ({ userId }) => petAnswer(pets.change(userId)));
    route('GET', '/pet/catalog', ({ userId }) => catalogAnswer(pets.change(userId)));

    // `choose` runs before `pets.change`, so a refused field ends the request before the pet is
    // touched. Without `choose` the action gets an empty string as its third argument.
    function act(
      path: string,
      action: (pet: Pet, now: number, choice: string) => void,
      choose?: (call: Call) => string,
    ) {
      route('POST', path, (call) => {
        const choice = choose?.(call) ?? '';
        return petAnswer(pets.change(call.userId, (pet, at) => action(pet, at, choice)));
      });
    }
    act('/pet/pat', actions.pat);
    act('/pet/feed', actions.feed, read('foodId'));
    act('/pet/buy/food', actions.buyFood, read('foodId'));
    act('/pet/buy/toy', actions.buyToy, read('toyId'));
    act('/pet/play/free', actions.playFree);
    act('/pet/play/toy', actions.playToy, read('toyId'));
    act('/pet/rest/start', actions.rest);
    // `stop` takes the activity as its third argument. The route fixes it here, and the empty
    // choice that `act` passes is dropped.
    act('/pet/rest/stop', (pet, at) => actions.stop(pet, at, 'rest'));
    act(
      '/pet/study/start',
      actions.study,
      ({ body }) => optional(body, 'subject', () => text(body, 'subject', { max: 64 })) ?? '',
    );
    act('/pet/study/stop', (pet, at) => actions.stop(pet, at, 'study'));
    act('/pet/work/start', actions.work, read('jobId'));
    act('/pet/work/stop', (pet, at) => actions.stop(pet, at, 'work'));
    act('/pet/equip-skin', actions.wear, read('skinId'));

    route('POST', '/pet/equip-limited-title', ({ userId, body }) => {
      // An explicit null is passed on as null. A key that is missing is not null, so it goes to
      // `text` like any other value.
      const key = body.entitlementKey === null ? null : text(body, 'entitlementKey', { max: 64 });
      return petAnswer(pets.change(userId, (pet) => actions.showTitle(pet, key)));
    });

    route('POST', '/pet/themes/unlock', ({ userId, body }) => {
      const themeId = text(body, 'themeId', { max: 64 });
      const pet = pets.change(userId, (pet, at) => {
        actions.unlockTheme(pet, at, themeId);
        // Only a literal `false` turns wearing off; a missing `equip` means yes. Both steps share
        // one change, and unlocking goes first so that the theme is there to be worn.
        if (body.equip !== false) actions.wearTheme(pet, at, themeId);
      });
      return { state: petAnswer(pet) };
    });
    route('POST', '/pet/themes/equip', ({ userId, body }) => {
      const themeId = text(body, 'themeId', { max: 64 });
      return { state: petAnswer(pets.change(userId, (pet, at) => actions.wearTheme(pet, at, themeId))) };
    });

    route('POST', '/pet/name', ({ userId, body }) => {
      const name = text(body, 'name', { max: 20 });
      // Spreading counts code points, not UTF-16 units: two characters outside the basic plane
      // have a `length` of 4 but count as 2 here.
      if ([...name].length > 2) throw badRequest('名字最多 2 个字哦～', 'name_too_long');
      // Stays 0 when the callback returns early, so a repeated request reports that nothing was
      // charged.
      let charged = 0;
      const pet = pets.change(userId, (pet) => {
        // Asked again after a lost answer, it has the name already.
        if (pet.name === name) return;
        // The price is taken before `renames` goes up. If `pay` throws, neither the count nor the
        // name has changed. The next price in the answer is worked out after the count has gone
        // up.
        charged = renameCost(pet);
        pay(pet, charged);
        pet.renames++;
        pet.name = name;
      });
      return { petName: name, charged, renameCostNext: renameCost(pet) };
    });
    route('POST', '/pet/avatar', ({ userId, body }) => {
      const picture = avatar(body);
      return petAnswer(
        pets.change(userId, (pet) => {
          pet.avatarUrl = picture;
        }),
      );
    });
  },
} satisfies Family;
