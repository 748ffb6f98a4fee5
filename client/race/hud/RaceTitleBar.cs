/*
 * Makes the bar from its template and fills in both texts; Instantiate is the way in and gives
 * null when the template yields no bar.
 */
namespace Tavrin.Client.Race;

/// <summary>The name of the race at the top of its displays.</summary>
public sealed class RaceTitleBar : Component
{
    public const string TEMPLATE_PATH = "Race/RaceHUD/RaceResultHUD/TitleRaceName";

    public sealed class SetupParams
    {
        public string Title = "",
            SubTitle = "";
        public Transform? Parent;
    }

    [SceneData]
    private Label m_title_text = null!,
        m_sub_title_text = null!;

    public static RaceTitleBar? Instantiate(SetupParams setup)
    {
        if (Widget.Make<RaceTitleBar>(TEMPLATE_PATH, setup.Parent) is not { } bar)
            return null;
        bar.m_title_text.Text = setup.Title;
        bar.m_sub_title_text.Text = setup.SubTitle;
        // Hides the parent rather than the label, so that everything under it goes along; the
        // label must have one.
        if (setup.SubTitle.Length == 0)
            bar.m_sub_title_text.Transform.Parent!.GameObject.SetActive(false);
        return bar;
    }
}
