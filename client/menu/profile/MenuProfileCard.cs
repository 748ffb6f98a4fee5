namespace Tavrin.Client.Menu;

// Ways to a player's card, and what the callers may add to it.
public sealed partial class MenuProfileCard
{
    public enum eCardType
    {
        MyProfile,
        AnotherProfile,
        Num,
        None = -1,
    }

    public enum eCustomButtonType
    {
        CM_Btn0,
        CM_Btn1,
    }

    /// <summary>The key's width.</summary>
    public enum eCustomButtonSize
    {
        Normal = 210,
        Long = 270,
    }

    public enum eCustomButtonAlignment
    {
        Default,
    }

    /// <summary>A key of the caller's own on the card.</summary>
    /// <param name="FlagTeamInviteButton">It invites into a team, so players who have one don't get it.</param>
    public sealed record CustomButtonParam(
        string ButtonText,
        Action<MenuProfileCard>? ButtonAction,
        eCustomButtonType ButtonType = eCustomButtonType.CM_Btn0,
        eCustomButtonSize ButtonSize = eCustomButtonSize.Normal,
        bool FlagTeamInviteButton = false
    );

    public sealed record Arg(
        eCardType CardType,
        bool InvisibleUserCupEntryButton = false,
        CustomButtonParam? CustomButtonR1 = null,
        CustomButtonParam? CustomButtonR2 = null,
        eCustomButtonAlignment CustomButtonAlignment = eCustomButtonAlignment.Default,
        bool AddHeaderScene = false,
        bool InvisibleMachineDetailButton = false,
        Action? OnBack = null
    );

    private sealed record Opening
    {
        public MenuProfileManager? Manager { get; init; }

        /// <summary>The player's own when there is none.</summary>
        public string? ProfileId { get; init; }
        public Arg Arg { get; init; } = new(eCardType.MyProfile, AddHeaderScene: true);
    }

    /// <summary>The player's own card.</summary>
    public static SceneRequest? OpenSceneMyProfile(MenuProfileManager? manager, Action? on_back = null) =>
        OpenSceneProfile(
            manager,
            UserDataHolder.UserInfo.Body.profileId,
            new Arg(eCardType.MyProfile, AddHeaderScene: true, OnBack: on_back)
        );

    /// <summary>Another player's card over the screen in front.</summary>
    /// <param name="on_not_found">After the message that there is no such player.</param>
    public static SceneRequest? OpenSceneAnotherProfile(
        MenuProfileManager? manager,
        string profile_id,
        bool invisible_user_cup_entry_button = false,
        bool add_header_scene = false,
        bool invisible_machine_detail_button = false,
        Action? on_not_found = null
    )
    {
        if (!string.IsNullOrEmpty(profile_id))
            return OpenSceneProfile(
                manager,
                profile_id,
                new Arg(
                    eCardType.AnotherProfile,
                    invisible_user_cup_entry_button,
                    AddHeaderScene: add_header_scene,
                    InvisibleMachineDetailButton: invisible_machine_detail_button
                )
            );
        MenuUtility.InstantiateMessageBoxOk("TEXT_ID_PROFILE_ERROR_NOT_EXIST_ANOTHER_PROFILE_ID", on_not_found);
        return null;
    }

    /// <summary>A card with keys of the caller's own.</summary>
    public static SceneRequest? OpenSceneProfile(MenuProfileManager? manager, string profile_id, Arg arg) =>
        SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(
                SceneID.ProfileCard,
                new Opening
                {
                    Manager = manager,
                    ProfileId = profile_id,
                    Arg = arg,
                }
            );

    /// <summary>Closes an open card, as its own back key does.</summary>
    public static void RequestCloseScene() =>
        SceneStock.GetSceneObject(SceneID.ProfileCard)?.FindFacade<MenuProfileCard>()?.RequestClose(null);
}
