/*
 * Connects a MenuPvpHeader with the managers of the PvP menu. Initialize must come first, since it
 * stores both and fills the header; it also requests the season's details, and the answer is kept
 * for later openings of the rules. ShowRules and ShowRewards answer the header's buttons, and the
 * static InstatiateRaceInfoDialog builds the rules dialog from a detail record, so it can be used
 * without a controller.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Fills a screen's header and opens the season's rules from it.</summary>
public sealed class MenuPvpHeaderController
{
    private MenuPvpManager m_pvp_manager = null!;
    private MenuPvpHeader m_header = null!;
    private ApiTavrinResponseRacePvpDetailInfo? m_race_pvp_detail_info;

    public void Initialize(MenuPvpManager manager, MenuPvpHeader header)
    {
        m_pvp_manager = manager;
        m_header = header;
        // Without a course list the header gets null and hides its panels.
        header.SetPvpInfo(manager.pvpCourseManager.responseCourseList?.pvpInfo);
        header.onClickedReward += ShowRewards;
        // The rules button gets its handler when the details have come, so until then a press
        // opens nothing. The header may be destroyed while the request runs, hence the test.
        RequestRacePvpDetailInfo(() =>
        {
            if (header.IsAlive())
                header.onClickedRegulation += ShowRules;
        });
    }

    /// <summary>Once; again after a refusal.</summary>
    private void RequestRacePvpDetailInfo(Action end)
    {
        // With the details at hand the callback runs at once, within this call; otherwise it runs
        // later, from the answer.
        if (m_race_pvp_detail_info is not null)
            end();
        else
            m_pvp_manager.pvpCourseManager.RequestRacePvpDetailInfo(detail =>
            {
                m_race_pvp_detail_info = detail;
                end();
            });
    }

    public void ShowRules()
    {
        // The season id is read inside the callback, so it is the one that is current when the
        // dialog opens, not when the key was pressed.
        RequestRacePvpDetailInfo(() => InstatiateRaceInfoDialog(m_race_pvp_detail_info, m_pvp_manager.pvpInfoManager.currentPvpSeasonId));
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    private void ShowRewards()
    {
        // A header without a record opens the rewards with grade 0.
        MenuPvpRewardDialogs.OpenGradeRewardDialog(
            m_pvp_manager.sceneObject,
            m_pvp_manager.pvpInfoManager.currentPvpSeasonId,
            m_header.PvpInfo?.grade ?? 0,
            is_over: false
        );
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    /// <summary>What the season says of effects and of parts.</summary>
    public static MenuRaceSelectSideSelectDialog? InstatiateRaceInfoDialog(ApiTavrinResponseRacePvpDetailInfo? detail, int season_id)
    {
        if (detail is null)
            return null;
        string period = TextTable.GetText("TEXT_ID_PVP_HOLDING_PERIOD_02") + MenuUtility.GetTextPeriod(detail.firstAt, detail.lastAt);
        if (
            MenuRaceSelectSideSelectDialog.Instantiate(
                new MenuRaceSelectSideSelectDialog.Arg(0, ["TEXT_ID_PVP_REGULATION"], TextTable.GetText(detail.seasonName), period)
            )
            is not { } dialog
        )
            return null;
        // GetText gives back the key itself when it has no text, and the comparison below relies
        // on that: season 7 without a text of its own takes the description that ends in 1.
        string description = "TEXT_ID_PVP_REGULATION_DESCRIPTION_" + season_id;
        // most seasons have no rule of their own
        if (TextTable.GetText(description) == description)
            description = "TEXT_ID_PVP_REGULATION_DESCRIPTION_1";
        dialog.AddPartsObj(
            MenuRaceSelectCourseInfoLayout
                .Instantiate(
                    new MenuRaceSelectCourseInfoLayout.Arg(
                        course_type: "",
                        course_condition: "",
                        course_info: "",
                        description,
                        parent: null
                    )
                )
                ?.GameObject
        );
        // The order of the calls from here on is the order of the blocks in the dialog.
        Title("TEXT_ID_EFFECT_REGULATION");
        // A missing or empty list still gives one pass with null, so the title isn't left without
        // a row under it. The parts below do the same.
        foreach (RaceRegulationEffect? effect in detail.effectRegulationList is { Count: > 0 } effects ? effects : [null!])
            Rule(parts: null, effect);
        Title("TEXT_ID_PARTS_REGULATION");
        foreach (RaceRegulationDetail? parts in detail.partsRegulationList is { Count: > 0 } rules ? rules : [null!])
            Rule(parts, effect: null);
        return dialog;

        void Title(string text) =>
            dialog.AddPartsObj(TitleText.Instantiate(new TitleText.Arg(TitleText.TitleType.TitleS, text))?.GameObject);
        void Rule(RaceRegulationDetail? parts, RaceRegulationEffect? effect) =>
            dialog.AddPartsObj(
                MenuRaceSelectRegulationLayout.Instantiate(new MenuRaceSelectRegulationLayout.Arg(parts, effect, Parent: null))?.GameObject
            );
    }
}
