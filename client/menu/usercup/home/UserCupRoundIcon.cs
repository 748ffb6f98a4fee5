namespace Tavrin.Client.Menu;

/// <summary>A round in the strip of a cup's home: run, with the player's place; running; or still ahead.</summary>
public sealed class UserCupRoundIcon : Component
{
    public const string TEMPLATE_PATH = "Menu/UserCup/UserCupRoundIcon";

    [SceneData]
    private GameObject m_obj_run = null!,
        m_obj_running = null!,
        m_obj_ahead = null!,
        m_obj_watch = null!;

    /// <summary>The first three places.</summary>
    [SceneData]
    private UIImageContainer m_image_place = null!;

    [SceneData]
    private Label m_text_place = null!,
        m_text_round = null!,
        m_text_balloon = null!;
    private Action? m_on_click;

    public static UserCupRoundIcon? Instantiate(RectTransform? parent) => Widget.Make<UserCupRoundIcon>(TEMPLATE_PATH, parent);

    /// <param name="place">Below 1 for who left the course; none for who isn't in the cup.</param>
    public void Show(int round, int running_round, int round_max, int? place, Action? on_click)
    {
        m_on_click = on_click;
        m_obj_run.SetActive(round < running_round);
        m_obj_running.SetActive(round == running_round);
        m_obj_ahead.SetActive(round > running_round);
        m_obj_watch.SetActive(on_click is not null);
        bool has_emblem = place >= 1 && place <= m_image_place.Count;
        m_image_place.GameObject.SetActive(has_emblem);
        m_image_place.Index = (place ?? 0) - 1;
        m_text_place.ShowText(has_emblem || place is not { } raced ? "" : MenuUserCupManager.GetRankText(raced));
        m_text_round.Text = MenuUserCupManager.GetRoundText(round);
        m_text_balloon.Text = TextTable.GetText(
            round == round_max ? "TEXT_ID_ENTRY_HOME_ENTRY_FUKIDFASHI_2" : "TEXT_ID_ENTRY_HOME_ENTRY_FUKIDFASHI_1"
        );
    }

    public void OnClickedButton()
    {
        if (m_on_click is null)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_on_click();
    }
}
