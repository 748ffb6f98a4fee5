/*
 * Opens profile cards: the player's own, the list of favorites, or one found by id. The search
 * runs in a loop from AskForId to Search and back until an id is found or the player gives up.
 * Lookup and foreign cards go through m_team_manager, which needs this screen's scene object
 * first.
 */
namespace Tavrin.Client.Menu;

/// <summary>Cards: the own one, those of followed racers, and that of whose number the player knows.</summary>
[SceneBehaviour]
public sealed class OptionProfile : Component
{
    private const int PROFILE_ID_COUNT_MAX = 10;

    private readonly MenuTeamManager m_team_manager = MenuTeamManager.GetInstance();
    private SceneObject m_scene_object = null!;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        // Called by hand so that the manager has its scene object before the request in the next
        // line.
        OnFront();
        m_team_manager.RequestIsTeamLeader(null); // cards offer leaders more
    }

    [CalledOnSceneFront]
    private void OnFront()
    {
        OptionFooter.Show(m_scene_object);
        // The manager holds one scene object at a time, so it is pointed at this screen again
        // whenever the screen returns to the front.
        m_team_manager.SceneObject = m_scene_object;
    }

    public void OnMyProfile()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuProfileCard.OpenSceneMyProfile(null);
    }

    public void OnFavoriteProfile()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuProfileFavoriteList.OpenScene(manager: null, m_team_manager);
    }

    public void OnProfileSearch()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        AskForId("");
    }

    private void AskForId(string begun) =>
        MenuNaming.OpenScene(
            "TEXT_ID_PLOFILE_MAINE_TEXT_3",
            PROFILE_ID_COUNT_MAX,
            begun,
            Search,
            add_limit_text: "TEXT_ID_PLOFILE_SEARCH_DESCRIPTION",
            is_direct_title: true,
            is_fixed_size: true
        );

    private void Search(string profile_id) => m_team_manager.RequestSearchUser(profile_id, is_found =>
        {
            // The answer may come after the screen was closed; then no window may open any more.
            if (IsDestroyed)
                return;
            // The rejected id is passed back as the starting text, so the player corrects it and
            // needn't type it anew. The player's own id leads to the own card, not to the one for
            // other racers.
            if (!is_found)
                AskForId(profile_id); // a digit may be wrong
            else if (profile_id == UserDataHolder.UserInfo.Body.profileId)
                MenuProfileCard.OpenSceneMyProfile(null);
            else
                m_team_manager.DrawAnotherProfileCard(profile_id, use_profile_is_team_leader: true);
        });
}
