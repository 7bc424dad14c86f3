import { computed, shallowRef } from 'vue';

interface Person { guid: string }

/** Levels of people. One person of each is open, and the next level holds whom that person has invited. */
export function useLevels<Who extends Person>(first: () => Who[] | undefined, ask: (guid: string) => Promise<Who[] | undefined>) {
  const opened = shallowRef<{ guid: string; people: Who[] }[]>([]);
  /** Who was tapped last, while the answer is under way. */
  const asked = shallowRef<{ depth: number; guid: string }>();
  const levels = computed(() => [first() ?? [], ...opened.value.map(({ people }) => people)]);
  const isOpen = (depth: number, { guid }: Person) => opened.value[depth]?.guid === guid;
  const isAsked = (depth: number, { guid }: Person) => asked.value?.depth === depth && asked.value.guid === guid;

  /** `closes`: a person who is open already is closed instead. Without an answer all stays as it is. */
  async function open(depth: number, { guid }: Person, closes = false) {
    const tapped = asked.value = { depth, guid };
    const people = await ask(guid);
    if (asked.value !== tapped) return undefined;
    asked.value = undefined;
    if (!people) return undefined;
    const isClosing = closes && isOpen(depth, { guid });
    opened.value = [...opened.value.slice(0, depth), ...isClosing ? [] : [{ guid, people }]];
    return isClosing ? undefined : people;
  }
  return { levels, isOpen, isAsked, open };
}
