/*
 * Shows the closing stage of a gasha announcement, with logo, person and featured items in one
 * picture. ChangeInfo sets the pictures it was given, loads the missing ones and starts a
 * coroutine that reveals the whole and plays the animation once no load is open. Each call takes a
 * new number from m_run, which its callbacks carry along; m_loads counts only for the newest
 * number. Clear raises the number too, so a run that is still loading ends without being shown.
 */
using System.Collections;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The end of an announcement: logo, person and all featured items together. The draws show it by itself.</summary>
public sealed class MenuGashaNotificationDemoFinish : Component
{
    public enum DemoType
    {
        Pitbox,
        Gahsa,
        Num,
    }

    [SceneData]
    private GameObject m_obj_base = null!;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Image m_image_logo = null!;

    [SceneData]
    private Image[] m_image_chara = [];

    [SceneData]
    private GameObject[] m_obj_parts_list = [];

    [SceneData]
    private Image[] m_image_parts_list = [];
    private Action? m_on_start,
        m_on_finished;
    /// <summary>
    /// m_loads is the number of open loads of the current run. A callback whose number differs from
    /// m_run is late and must not change it.
    /// </summary>
    private int m_loads,
        m_run;

    /// <summary>
    /// Play reads the callback from its field only when it is due, so it can still be taken away
    /// after ChangeInfo.
    /// </summary>
    public void RemoveOnStart() => m_on_start = null;

    public void RemoveOnFinished() => m_on_finished = null;

    /// <summary>Hides it; whoever waits for it isn't called any more.</summary>
    public void Clear()
    {
        m_on_start = null;
        m_on_finished = null;
        // The waiting coroutine sees the new number at its next check and ends.
        m_run++;
        GameObject.SetActive(false);
    }

    /// <summary>Pictures that come along aren't loaded again.</summary>
    public void ChangeInfo(
        DemoType demo_type,
        int campaign_id,
        string image_name_logo,
        string image_name_chara,
        List<PickupItem>? pickup_item_list,
        Sprite? sprite_logo,
        Sprite? sprite_chara,
        List<Sprite>? sprite_item_list,
        Action? on_start,
        Action? on_finished
    )
    {
        m_on_start = on_start;
        m_on_finished = on_finished;
        int run = ++m_run;
        // Starting from zero is possible because End ignores the answers to loads of earlier runs.
        m_loads = 0;
        m_obj_base.SetActive(false);
        m_animator.GameObject.SetActive(false);
        ShowOrLoad(m_image_logo, sprite_logo, done => MenuUtility.LoadGashaCreativeSprite(m_image_logo, image_name_logo, done), run);
        ShowPerson(sprite_chara, image_name_chara, run);
        // Both lists may be null or shorter than the slots. With five slots and three items,
        // indexes 3 and 4 get no picture and id 0, so ShowItem leaves them hidden.
        for (int i = 0; i < Math.Min(m_image_parts_list.Length, m_obj_parts_list.Length); i++)
            ShowItem(i, sprite_item_list?.ElementAtOrDefault(i), pickup_item_list?.ElementAtOrDefault(i)?.itemId ?? 0, campaign_id, run);
        // This comes after every load has been counted; otherwise the wait could find zero too
        // early.
        CoroutineHelper.StartStaticCoroutine(Wait());

        IEnumerator Wait()
        {
            while (run == m_run && m_loads > 0)
                yield return null;
            // The coroutine is started through a static helper, so this object may be gone when it
            // goes on.
            if (this == null || run != m_run)
                yield break;
            m_obj_base.OrNull()?.SetActive(true);
            // Any other type gives an empty state: the pictures are shown, but no animation runs
            // and neither callback is called.
            Play(
                demo_type switch
                {
                    DemoType.Pitbox => "Demo3_in",
                    DemoType.Gahsa => "gasha_test3",
                    _ => "",
                }
            );
        }
    }

    private void ShowOrLoad(Image image, Sprite? given, Func<Action<Sprite?>, Routine?> load, int run)
    {
        if (given is not null)
        {
            image.Sprite = given;
            image.GameObject.SetActive(true);
            return;
        }
        // Counted before the load starts, so an answer that comes at once has something to count
        // down.
        m_loads++;
        load(_ => End(run));
    }

    private void End(int run)
    {
        // If run 4 waits for three pictures and an answer of run 3 arrives, the count stays at
        // three.
        if (run == m_run)
            m_loads--;
    }

    private void ShowPerson(Sprite? given, string name, int run)
    {
        if (given is not null)
            Show(given);
        else
        {
            m_loads++;
            // The load gets no target image, because Show puts the one picture on every image in
            // m_image_chara.
            MenuUtility.LoadCharacterSprite(image: null, name, sprite =>
            {
                if (run == m_run)
                    Show(sprite);
                End(run);
            });
        }

        void Show(Sprite? sprite)
        {
            foreach (Image image in m_image_chara)
            {
                if (sprite is not null)
                    image.Sprite = sprite;
                image.GameObject.SetActive(sprite is not null);
            }
        }
    }

    private void ShowItem(int index, Sprite? given, int item_id, int campaign_id, int run)
    {
        GameObject slot = m_obj_parts_list[index];
        Image image = m_image_parts_list[index];
        // Without a given picture the slot stays hidden until Finish knows whether there is one.
        slot.SetActive(given is not null);
        // A picture is given here, so ShowOrLoad returns before it would call the loader or count
        // anything.
        if (given is not null)
            ShowOrLoad(image, given, static _ => null, run);
        if (given is not null || item_id <= 0)
            return;
        int parts_id = MenuUtility.ConvertUnopenedPartsIDtoPartsID(item_id);
        m_loads++;
        if (ItemID.GetSubCategory(parts_id) == Definitions.Item.SUB_CATEGORY_PARTS_BODY)
            MenuUtility.LoadGashaMachineCreativeSprite(image, parts_id, campaign_id, MenuGashaTop.MACHINE_PICTURE, sprite =>
            {
                // The icon is the second try under the same count; End is reached once, through
                // Finish, whichever picture it was.
                if (sprite is null)
                    LoadIcon();
                else
                    Finish(sprite);
            });
        else
            LoadIcon();

        void LoadIcon() => MenuUtility.LoadIconSprite(image, item_id, IconSpriteType.Large, Finish);
        void Finish(Sprite? sprite)
        {
            if (run == m_run)
                slot.SetActive(sprite is not null);
            End(run);
        }
    }

    private void Play(string state)
    {
        if (state.Length == 0)
            return;
        m_animator.GameObject.SetActive(true);
        // The state is played only after the animator's object, switched on just above, has become
        // active.
        MenuUtility.WaitActiveObject(m_animator.GameObject, () =>
        {
            m_on_start.SafeInvoke();
            m_animator.Play(state, 0);
            MenuUtility.WaitAnimation(m_animator, state, 0, () => m_on_finished.SafeInvoke());
        });
    }
}
