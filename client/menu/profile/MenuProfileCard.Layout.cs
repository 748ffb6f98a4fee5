/*
 * Fills the card's labels, pictures and keys from m_profile and m_arg. ShowProfile makes the full
 * pass and leaves team, class, station and cup to a method each. ShowSwitch and ShowNamePlate also
 * run alone, after a press has changed just their part. IsOwn makes the main division: the
 * player's own card gets the keys for editing, another racer's those for following, copying the id
 * and entering a cup.
 */
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Button;

namespace Tavrin.Client.Menu;

// What stands where.
public sealed partial class MenuProfileCard
{
    /// <summary>On, off.</summary>
    [SceneData]
    private Image[] m_uiImagesRecordShare = [],
        m_uiImagesFavorite = [];

    [SceneData]
    private GameObject m_objRecordShareRoot = null!,
        m_objFavoriteRoot = null!;

    [SceneData]
    private GameObject m_uiButtonRecord = null!,
        m_uiButtonEditPlayerName = null!,
        m_uiButtonEditUserIcon = null!,
        m_uiButtonCopyUserID = null!;

    [SceneData]
    private RectTransform m_uiLayoutUserIconRoot = null!;

    [SceneData]
    private Label m_uiTextStationName = null!;

    [SceneData]
    private GameObject m_uiButtonToStation = null!;

    [SceneData]
    private Label m_uiTextLastUgcPrefectureName = null!,
        m_uiTextLastUgcAreaName = null!;

    /// <summary>
    /// Shown or hidden together, depending on whether a region name was found for the last area.
    /// </summary>
    [SceneData]
    private GameObject[] m_objLastUgcArea = [];

    [SceneData]
    private UIImageContainer m_imageUgcPlate = null!;

    [SceneData]
    private RectTransform m_layout_racer_class = null!,
        m_layout_team_emblem = null!;

    /// <summary>
    /// Take the place of the class and the emblem when the racer has none.
    /// </summary>
    [SceneData]
    private GameObject m_objNoClass = null!,
        m_objNonTextTeamEmblem = null!;

    [SceneData]
    private Label m_uiTextTeamName = null!;

    [SceneData]
    private GameObject m_objButtonTeamDetail = null!;

    [SceneData]
    private Label m_uiTextUserID = null!,
        m_uiTextUdemae = null!,
        m_uiTextUserCupName = null!,
        m_uiTextTrophyCount = null!;

    /// <summary>
    /// ShowCup shows at most one of them: the entry key for a tournament, the request key for other
    /// cups.
    /// </summary>
    [SceneData]
    private GameObject m_uiButtonUserCupEntryRequest = null!,
        m_uiButtonUserCupEntry = null!;

    /// <summary>For the caller; hidden until it asks for them.</summary>
    [SceneData]
    private ButtonEx m_uiButtonCustom_DEF_R1 = null!,
        m_uiButtonCustom_DEF_R2 = null!;

    /// <summary>
    /// Parent of the name plate, which ShowNamePlate creates if there is none and changes
    /// afterwards.
    /// </summary>
    [SceneData]
    private RectTransform m_obj_myplate = null!;

    [SceneData]
    private GameObject m_obj_button_open_trophy = null!;

    private string ShownIcon => UgcUtility.FaceOf(m_profile.UserIconID);

    private void ShowProfile()
    {
        ShowSwitch(m_uiImagesRecordShare, m_shares_record);
        ShowSwitch(m_uiImagesFavorite, m_is_followed);
        MenuTutorialManager.LookOff(m_uiButtonRecord, !IsOwn && !m_shares_record); // a touch tells why
        ShowNamePlate();
        m_uiTextUserID.Text = m_profile_id;
        m_uiTextUdemae.Text = m_profile.Level.ToString();
        m_user_icon.SetUserIconId(ShownIcon);
        ShowTeam(m_profile.Team);
        ShowClass(m_profile.RacerClassName);
        ShowStation();
        ShowCup(m_profile.OpenedUserCup);

        m_objFavoriteRoot.SetActive(!IsOwn);
        m_uiButtonCopyUserID.SetActive(!IsOwn);
        m_objRecordShareRoot.SetActive(IsOwn);
        m_uiButtonEditPlayerName.SetActive(IsOwn);
        m_uiButtonEditUserIcon.SetActive(IsOwn);
        m_obj_button_open_trophy.SetActive(IsOwn);
        // With another alignment these two keys stay as they are, even if the caller gave
        // parameters for them.
        if (m_arg.CustomButtonAlignment != eCustomButtonAlignment.Default)
            return;
        ShowCustomButton(m_uiButtonCustom_DEF_R1, m_arg.CustomButtonR1, stays_when_useless: true);
        ShowCustomButton(m_uiButtonCustom_DEF_R2, m_arg.CustomButtonR2, stays_when_useless: false);
    }

    private static void ShowSwitch(Image[] images, bool is_on)
    {
        // Means (i == 0) == is_on: the first image is visible when on, the others when off. With
        // two images and is_on false, image 0 is disabled and image 1 enabled.
        for (int i = 0; i < images.Length; i++)
            images[i].Enabled = i == 0 == is_on;
    }

    private void ShowNamePlate()
    {
        int plate = m_profile.UserDisplayData?.myPlateId ?? 0;
        int trophy = m_profile.UserDisplayData?.trophyId ?? 0;
        // An existing plate is changed in place, so that a new name or trophy doesn't put a second
        // plate on top of the first.
        if (m_obj_myplate.GetComponentInChildren<MyPlate>(true) is { } shown)
            shown.ChangeInfo(plate, trophy, m_profile.Name);
        else
            MyPlate.Instantiate(new MyPlate.Arg(plate, trophy, m_profile.Name, m_obj_myplate));
        m_uiTextTrophyCount.Text = (m_profile.UserDisplayData?.trophyCount ?? 0).ToString();
    }

    private void ShowTeam(ProfileTeam? team)
    {
        // False for a null team as well, which is what allows team! wherever has_team holds.
        bool has_team = team is { userTeamId: not 0 };
        m_uiTextTeamName.Text = has_team ? team!.name : TextTable.GetText("TEXT_ID_PLOFILE_TEAM_NOT_AFFILIATION");
        // Stricter than has_team, to agree with OnButtonTeamDetail: a negative id would show the
        // name and emblem but no key.
        m_objButtonTeamDetail.SetActive(team is { userTeamId: > 0 });
        m_layout_team_emblem.GameObject.SetActive(has_team);
        m_objNonTextTeamEmblem.SetActive(!has_team);
        if (has_team)
            TeamEmblemPlate.Instantiate(
                new TeamEmblemPlate.Arg(team!.emblem, team.shortName, TeamEmblemPlate.EmblemSize.Normal, m_layout_team_emblem)
            );
    }

    private void ShowClass(string class_name)
    {
        m_layout_racer_class.GameObject.SetActive(class_name.Length > 0);
        m_objNoClass.SetActive(class_name.Length == 0);
        if (class_name.Length > 0)
            ClassLayout.Instantiate(new ClassLayout.Arg(class_name, m_layout_racer_class))?.RectTransform?.Fill();
    }

    private void ShowStation()
    {
        bool has_station = m_profile.MyStationID != 0;
        m_uiTextStationName.Text = has_station ? m_profile.MyStationName : TextTable.GetText("TEXT_ID_PROFILE_NOT_HAS_STATION");
        // InvisibleUserCupEntryButton hides this key too, but only on another racer's card.
        m_uiButtonToStation.SetActive(has_station && (IsOwn || !m_arg.InvisibleUserCupEntryButton));
        MenuTutorialManager.UpdateViewLockObject(m_uiButtonToStation, FOOTER_GREAT_PRIZE_UGC);

        int area_id = m_profile.LastUgcAreaId;
        UgcAreaMaster? area = area_id < 1 ? null : MasterDataHolder.MasterDataUgcArea?.GetData(area_id);
        // Found in two steps, from the area to its region. If either is missing from the master
        // data, the name is empty.
        string region = area is null ? "" : MasterDataHolder.MasterDataUgcRegion?.GetData(area.ugcRegionId)?.regionName ?? "";
        // Three cases: an id below 1 gets the text for no area, an id unknown to the master data
        // stays blank, and a known one gives its prefecture's name.
        m_uiTextLastUgcPrefectureName.Text =
            area_id < 1 ? TextTable.GetText("TEXT_ID_UGC_RECORD_PLAYED_MY_PREFECTURE_NONE")
            : area is null ? ""
            : MasterDataHolder.MasterDataUgcPrefecture?.GetData(area.prefectureCode)?.prefectureName ?? "";
        m_uiTextLastUgcAreaName.Text = region;
        // The region's name decides, not the id, so an area whose region can't be found looks as
        // if there were none.
        foreach (GameObject part in m_objLastUgcArea)
            part.SetActive(region.Length > 0);
        m_imageUgcPlate.Index = region.Length > 0 ? 1 : 0;
    }

    private void ShowCup(ProfileUserCup? cup)
    {
        // can_go includes has_cup, so cup! is only evaluated below when there is a cup.
        bool has_cup = cup is { userCupId: not 0 },
            can_go = has_cup && !IsOwn && !m_arg.InvisibleUserCupEntryButton;
        m_uiTextUserCupName.Text = has_cup ? cup!.name : TextTable.GetText("TEXT_ID_PLOFILE_NOT_HELD_EDITE_CUP");
        // The request key also needs status 0; the entry key for tournaments doesn't look at the
        // status.
        m_uiButtonUserCupEntryRequest.SetActive(can_go && cup is { isEntryTournament: false, status: 0 });
        m_uiButtonUserCupEntry.SetActive(can_go && cup!.isEntryTournament);
        MenuTutorialManager.UpdateViewLockObject(m_uiButtonUserCupEntryRequest, FOOTER_RACE_USER_CUP);
    }

    /// <param name="stays_when_useless">An invitation that can't be sent is shown all the same, without effect.</param>
    private void ShowCustomButton(ButtonEx button, CustomButtonParam? param, bool stays_when_useless)
    {
        if (param is null)
            return;
        // A racer who was deleted has no machine any more.
        bool is_usable =
            !param.FlagTeamInviteButton || !IsOwn && m_profile is { Team: not { userTeamId: not 0 }, ProfileMachine: not null };
        // An ordinary key is usable on any card, since the conditions after || only concern team
        // invitations. Those need another racer who has a machine and no team. Otherwise R1 stays
        // visible but can't be pressed, while R2 disappears.
        button.GameObject.SetActive(is_usable || stays_when_useless);
        button.IsInteractable = is_usable;
        button.GetComponentInChildren<Label>(true)!.Text = TextTable.GetText(param.ButtonText);
        // A key without effect keeps the picture it has in the scene.
        if (is_usable && button.GetComponentInChildren<UIImageContainer>(true) is { } picture)
            picture.Index = (int)param.ButtonType;
        // The size's number is itself the preferred width; the height stays as laid out. A key
        // without a LayoutElement keeps its size.
        if (button.GetComponent<LayoutElement>() is { } place)
            place.Preferred = place.Preferred with { X = (int)param.ButtonSize };
    }
}
