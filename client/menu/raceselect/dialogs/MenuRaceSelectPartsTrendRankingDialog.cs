/*
 * Shows which parts the best-placed machines use, on two pages of one window. SetArg builds the
 * overview from the parts ranked first, and a tap there calls OpenRanking with the position. Turn
 * stores the page and the position, then redraws under a standing picture: UpdateView switches the
 * page and GetViewRankingList fills the ranking. The footer key goes one step back, from the
 * ranking to the overview and from there out of the window.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What the fastest build with: the most used part of each place, and the ranking of a place that is tapped.</summary>
public sealed class MenuRaceSelectPartsTrendRankingDialog : Component
{
    public enum DisplayType
    {
        PartsTrend,
        Ranking,
    }

    public const string TEMPLATE_PATH = "Menu/RaceSelect/MenuPartsTrendRankingDialog";

    public sealed record Arg(
        List<SeasonPartsTrendPositionRanking> PositionRankingList,
        List<SeasonPartsTrendBodySkillRanking> BodySkillRankingList
    );

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_text_race_name = null!;

    [SceneData]
    private Label m_text_info = null!;

    [SceneData]
    private Label m_text_title = null!;

    [SceneData]
    private RectTransform m_parent_button_footer = null!;

    [SceneData]
    private ScrollView m_scroll_rect_parts_trend = null!;

    [SceneData]
    private ScrollView m_scroll_rect_ranking = null!;
    private Arg m_arg = null!;
    /// <summary>
    /// Starts at its default, PartsTrend, so the first UpdateView shows the overview.
    /// </summary>
    private DisplayType m_display_type;

    /// <summary>0 and below: the body skills.</summary>
    private int m_position = -1;

    public static MenuRaceSelectPartsTrendRankingDialog? Instantiate(Arg arg)
    {
        MenuRaceSelectPartsTrendRankingDialog? made = Widget.Make<MenuRaceSelectPartsTrendRankingDialog>(
            TEMPLATE_PATH,
            DialogRoot.GetInstance?.Transform
        );
        made?.SetArg(arg);
        return made;
    }

    /// <summary>
    /// Builds the overview's parts once; later turns only hide and show them, while the ranking is
    /// built anew at each visit.
    /// </summary>
    private void SetArg(Arg arg)
    {
        m_arg = arg;
        RectTransform!.Fill();
        m_animator.Play("CM_Dialog_In");
        // One entry for each position whose first rank has a part. Position 2 with part 501 at
        // rank 1 gives the pair 2 and 501; a position without a list, or without a rank 1, gives 0
        // and is dropped.
        List<MachinePartsSetting> favourites =
        [
            .. arg
                .PositionRankingList.Select(static place =>
                    (place.positionId, Parts: place.rankingList?.Find(static one => one.rank == 1)?.partsId ?? 0)
                )
                .Where(static one => one.Parts > 0)
                .Select(static one => new MachinePartsSetting
                {
                    positionId = one.positionId,
                    parts = new MachineParts { partsId = one.Parts },
                }),
        ];
        MenuStatusParts.Instantiate(
            new MenuStatusParts.Arg(MenuStatusParts.InfoType.PartsTrend, favourites)
            {
                Parent = m_scroll_rect_parts_trend.Content,
                OnSelected = OpenRanking,
            }
        );
        var keys = new ButtonLayout.Arg(ButtonLayout.ButtonLayoutType.Footer, "TEXT_ID_OK", parent: m_parent_button_footer);
        keys.OnExecuteMain.AddListener(GoBack);
        ButtonLayout.Instantiate(keys);
        m_text_info.Text = TextTable.GetText("TEXT_ID_SEASON_CLASS_RANKING_CAUTION");
        m_text_title.Text = TextTable.GetText("TEXT_ID_SEASON_PARTS_TREND_DETAIL");
        UpdateView();
    }

    /// <summary>
    /// Reads the stored page and position, so Turn has to set both before this runs. Position 3
    /// gives the heading "TEXT_ID_PARTS_TREND_POSITION_3", and 0 or -1 the one for body skills.
    /// </summary>
    private void UpdateView()
    {
        bool is_overview = m_display_type == DisplayType.PartsTrend;
        m_text_race_name.Text = TextTable.GetText(
            is_overview ? "TEXT_ID_SEASON_PARTS_TREND_RANKING"
            : m_position < 1 ? "TEXT_ID_BODY_SKILL"
            : "TEXT_ID_PARTS_TREND_POSITION_" + m_position
        );
        m_text_info.GameObject.SetActive(is_overview);
        m_text_title.GameObject.SetActive(is_overview);
        m_scroll_rect_parts_trend.GameObject.SetActive(is_overview);
        m_scroll_rect_ranking.GameObject.SetActive(!is_overview);
    }

    private void OpenRanking(int position) => Turn(DisplayType.Ranking, position);

    /// <summary>
    /// The fields change at once, but the view doesn't until StandingPicture.Over runs the
    /// callback. A key pressed in between is therefore judged by the new page.
    /// </summary>
    private void Turn(DisplayType type, int position)
    {
        m_display_type = type;
        m_position = position;
        StandingPicture.Over(() =>
        {
            // The window may be gone by the time the callback runs.
            if (IsDestroyed)
                return;
            UpdateView();
            // The overview needs no filling here, as its parts are still in their scroll view.
            if (type == DisplayType.Ranking)
                GetViewRankingList(position);
        });
    }

    /// <summary>The page's lines: a place of the ranking, then what holds it.</summary>
    public void GetViewRankingList(int position)
    {
        RectTransform content = m_scroll_rect_ranking.Content!;
        // Lines of the position seen before would otherwise stay above the new ones.
        content.GameObject.RemoveChildren();
        // Cleared by Add itself, so it tells whether either loop below has made a line.
        bool is_empty = true;
        // Positions from 1 up take the part ranking, and an unknown one or one without a list
        // counts as empty. 0 and below take the body skills, which come without icons.
        if (position > 0)
            foreach (
                SeasonPartsTrendPositionRankingDetail one in m_arg
                    .PositionRankingList.Find(place => place.positionId == position)
                    ?.rankingList
                    ?? []
            )
                Add(
                    one.rank,
                    one.partsId < 1
                        ? []
                        :
                        [
                            new TypePlate.IconInfo(
                                instance_id: 0,
                                one.partsId,
                                rarity: 0,
                                pit: -1,
                                upgrade: 0,
                                flag_check: false,
                                flag_non_active: false,
                                text: "",
                                awakened_rank: -1,
                                IconParts.BanType.Invalid
                            ),
                        ],
                    body_skill: -1
                );
        else
            foreach (SeasonPartsTrendBodySkillRanking one in m_arg.BodySkillRankingList)
                Add(one.rank, [], one.bodySkillId);
        // Rank 0 turns the heading into "TEXT_ID_NO_ITEM" and keeps FlagNoEquip off, so this line
        // can't be taken for a ranked one.
        if (is_empty)
            Add(rank: 0, [], body_skill: -1); // none of the best has anything there
        // The scroll view is shared by all rankings, so it is set back to the top after the last
        // one was scrolled.
        m_scroll_rect_ranking.NormalizedPosition = m_scroll_rect_ranking.NormalizedPosition with { Y = 1 };

        // Adds one plate. FlagNoEquip marks a real rank that holds nothing: rank 2 with part 0 has
        // no icon and body skill -1, so it is set; rank 1 with body skill 7 leaves it off.
        void Add(int rank, List<TypePlate.IconInfo> icons, int body_skill)
        {
            is_empty = false;
            TypePlate.Instantiate(
                new TypePlate.Arg
                {
                    IconType = MenuUtility.ItemIconType.Rarity,
                    InfoList = icons,
                    Parent = content,
                    TitleText = rank > 0 ? TextTable.GetText("TEXT_ID_RANK", rank) : TextTable.GetText("TEXT_ID_NO_ITEM"),
                    BodySkillId = body_skill,
                    FlagPartsName = true,
                    FlagNoEquip = rank > 0 && icons.Count == 0 && body_skill < 1,
                }
            );
        }
    }

    /// <summary>From a ranking to the overview, from there out.</summary>
    private void GoBack()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Position -1 is the value from the start, so the overview comes back in its first state.
        if (m_display_type == DisplayType.Ranking)
            Turn(DisplayType.PartsTrend, position: -1);
        else
            MenuUtility.WaitAnimation(m_animator, "CM_Dialog_Out", layer_index: 0, () => Destroy(GameObject), flag_start: true);
    }
}
