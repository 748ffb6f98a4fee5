using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Menu;

/// <summary>Cards: the own one, those of followed racers, and that of whose number the player knows.</summary>
[SceneBehaviour]
public sealed class OptionProfile : Component
{
    private const int PROFILE_ID_COUNT_MAX = 10;

    private SceneObject m_scene_object = null!;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args) => OptionFooter.Show(m_scene_object = scene);

    [CalledOnSceneFront]
    private void OnFront() => OptionFooter.Show(m_scene_object);

    public void OnMyProfile()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuProfileCard.OpenSceneMyProfile(null);
    }

    public void OnFavoriteProfile()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_scene_object.OpenScene(SceneID.ProfileFavoriteList);
    }

    public void OnProfileSearch()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuNaming.OpenScene(
            "TEXT_ID_PLOFILE_MAINE_TEXT_3",
            PROFILE_ID_COUNT_MAX,
            "",
            Search,
            add_limit_text: "TEXT_ID_PLOFILE_SEARCH_DESCRIPTION",
            is_direct_title: true,
            is_fixed_size: true
        );
    }

    private void Search(string profile_id)
    {
        if (profile_id.Length == 0)
            return;
        HTTPConnection call = m_scene_object.HTTPRequest(Api.UserSearchUser, new() { targetProfileId = profile_id });
        call.OnSuccess.AddListener(answer =>
        {
            if (answer.Response is ApiTavrinResponseUserSearchUser { isExist: true })
                OpenCard(profile_id);
            else
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_PROFILE_ERROR_NOT_EXIST_ANOTHER_PROFILE_ID", flag_error_se: true);
        });
    }

    private static void OpenCard(string profile_id)
    {
        if (profile_id == UserDataHolder.UserInfo.Body.profileId)
            MenuProfileCard.OpenSceneMyProfile(null);
        else
            MenuProfileCard.OpenSceneAnotherProfile(null, profile_id);
    }
}
