/*
 * Plays the races of a promotion series as a row of plates: those before the last show their
 * result at once, and the last is revealed by an animation. Show fills the plates and then plays
 * one chain that ends in the caller's action after a tap. The dialog is still up at that point, so
 * the caller must call Hide to play the exit. Each plate keeps its own win and lose marks and
 * supplies the chain that turns them on.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The races of a promotion series; the last one is revealed.</summary>
public sealed class MenuPvpPromotionBattleResultDialog : MenuPvpDialog
{
    [SceneData]
    private Animator m_animator_dialog = null!;

    [SceneData]
    private MenuPvpPromotionBattleResultPlate[] m_plate_list = [];

    /// <summary>Behind a race that was won.</summary>
    [SceneData]
    private GameObject m_light = null!;

    [SceneData]
    private MenuPvpEmblemParent m_emblem_parent = null!;

    [SceneData]
    private Label m_text_grade = null!;

    public static MenuPvpPromotionBattleResultDialog? Instantiate() =>
        Open<MenuPvpPromotionBattleResultDialog>("MenuPvpPromotionBattleResultDialog");

    /// <param name="before">The grade that the series leaves behind.</param>
    /// <param name="log">One entry a race: won is not 0.</param>
    /// <param name="end">After a tap; the dialog stays until it is hidden.</param>
    public void Show(PvpOldInfo before, List<int> log, Action end)
    {
        m_emblem_parent.SetEmblemAndLevel(before.emblemId, before.emblemLevel);
        m_text_grade.Text = MenuPvpHeader.GradeName(before.emblemName, before.emblemLevel);
        // The last entry is the race just run. With an empty log this is -1: no plate is current
        // and nothing is revealed, but the tap and the end still follow.
        int now = log.Count - 1;
        // With a log of [1, 0, 1] now is 2: plates 0 and 1 show win and lose, plate 2 is marked as
        // current but still open. log[i] is read only below now, so a log shorter than the row
        // isn't overrun.
        for (int i = 0; i < m_plate_list.Length; i++)
            m_plate_list[i].Initialize(i == now, i < now ? log[i] != 0 : null);
        // The caller's end is the last step of the chain, while Play itself gets none. The reveal
        // step is null when now has no plate, and the light is decided by the same last entry.
        Play(
            end: null,
            goes_then: false,
            new ChainAnimator(m_animator_dialog, "PromotionBattleResultPlateAnimation"),
            now >= 0 && now < m_plate_list.Length ? m_plate_list[now].CreateChainWinLose(log[now] != 0) : null,
            new ChainAction(() => m_light.SetActive(now >= 0 && log[now] != 0)),
            MenuPvpUtility.CreateChainOnTouch(),
            new ChainAction(end)
        );
    }

    public void Hide(Action end) =>
        Play(end, goes_then: true, new ChainAnimator(m_animator_dialog, "PromotionBattleResultPlateAnimationHide"));
}

/// <summary>One race of a promotion series.</summary>
public sealed class MenuPvpPromotionBattleResultPlate : Component
{
    [SceneData]
    private GameObject m_go_now = null!;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Image m_image_result = null!;

    [SceneData]
    private Sprite m_sprite_win = null!;

    [SceneData]
    private Sprite m_sprite_lose = null!;

    [SceneData]
    private GameObject m_text_win = null!;

    [SceneData]
    private GameObject m_text_lose = null!;

    /// <param name="won">None while it is open.</param>
    public void Initialize(bool is_now, bool? won)
    {
        m_go_now.SetActive(is_now);
        SetWinLose(won);
    }

    /// <summary>
    /// Null hides the image and both texts. The sprite is then set to lose as well, which isn't
    /// seen because the image's object is off.
    /// </summary>
    private void SetWinLose(bool? won)
    {
        m_image_result.GameObject.SetActive(won is not null);
        m_image_result.Sprite = won == true ? m_sprite_win : m_sprite_lose;
        m_text_win.SetActive(won == true);
        m_text_lose.SetActive(won == false);
    }

    /// <summary>
    /// The marks change inside the chain, after the sound has been started, so the plate stays open
    /// until its turn comes. The animation comes last because it has to show the marks already set.
    /// </summary>
    public Chain CreateChainWinLose(bool won) =>
        new ChainSequence()
            .Add(MenuPvpUtility.CreateChainPlaySE(won ? OutGame_SE.Stadium_Victory_Grade_Up_Race : OutGame_SE.Stadium_Defeat_Grade_Up_Race))
            .Add(new ChainAction(() => SetWinLose(won)))
            .Add(new ChainAnimator(m_animator, "PromotionBattleResultAnimation"));
}
