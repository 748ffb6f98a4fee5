/*
 * Changes the scenery and the music of the edited course. A scenery plate goes through the builder
 * and is followed up once the board is built, while a music row writes straight into Edited and is
 * undone by the cancel key. Both end in setBackupCourse when the choice stands. The scenery list
 * shares its place with the section list, and one method swaps them.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

// Where the course stands, and what plays there.
public sealed partial class MenuEditCourseEdit
{
    private const int COURSE_MUSIC = 2;

    // Scenery

    private void onClickButtonChangeBackGround(MenuEditCourseEditPlateSection plate)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (isExecuteCommand())
            return;
        if (plate.SectionId == Edited.scenery || !m_builder.SetBGObject(plate.SectionId))
            return; // nothing that an undo could take back
        // The area check has to see the new scenery, so it waits for the build and for
        // TakeScenery; the backup comes last to hold the result.
        WhenBuilt(() =>
        {
            TakeScenery();
            checkPossibleArea(out _);
            setBackupCourse();
        });
    }

    public void OnClickedButtonSelectBackGround()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        changeScrollSectionAndBackground(true);
        onClickedButtonCloseMenu();
    }

    public void OnClickedButtonBackgroundReturn()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        changeScrollSectionAndBackground(false);
        m_menu_window_obj.SetActive(true);
    }

    private void changeScrollSectionAndBackground(bool is_background)
    {
        m_scroll_rect_section_list.GameObject.SetActive(!is_background);
        m_scroll_rect_back_groud_list.SetActive(is_background);
        // m_select_sectin_category isn't touched while the scenery is shown, so going back lights
        // the section tab that was open before.
        MarkTab(is_background ? SectinCategory.Background : m_select_sectin_category);
        TellChosen();
    }

    // Music: each is heard as it is touched

    public void OnClickedButtonChangeBGM()
    {
        // Taken before the list is built, because each choice overwrites Edited.bgmId at once and
        // cancel needs the value from before.
        int old = Edited.bgmId;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        var arg = new SelectDialog.Arg("TEXT_ID_COURSE_EDIT_BGM_CHANGE", "TEXT_ID_OK", "TEXT_ID_CANCEL", flag_button_auto_close: true);
        arg.OnMainButton.AddListener(setBackupCourse);
        arg.OnSubButton.AddListener(() => Edited.bgmId = old);
        // Whichever key closed the dialog, the music being tried gives way to the scene's own, if
        // it has one.
        arg.OnClosed.AddListener(() =>
        {
            if (m_scene_object.BGMID is { } own)
                SoundUtility.PlayBGM(own);
        });
        if (SelectDialog.Instantiate(arg) is not { } dialog)
            return;
        dialog.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg("TEXT_ID_COURSE_EDIT_BGM_CHANGE_MESSAGE", flag_center: true)));
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer());
        if (ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Large)) is not { } list)
            return;
        dialog.AddPartsObj(list);
        GameObject? checked_mark = null;
        foreach (BgmMaster music in MasterDataHolder.MasterDataBgm?.EnumerateItems(COURSE_MUSIC) ?? default)
        {
            int id = music.bgmId;
            if (MusicRow.Instantiate($"TEXT_ID_BGM_{id}") is not { } row)
                continue;
            row.OnSelected = () => Choose(id, row.CheckMark);
            row.CheckMark.SetActive(false);
            if (id == Edited.bgmId)
            {
                Choose(id, row.CheckMark);
                // Set before the row is added, so the count equals this row's index: with two rows
                // in the list, the third gets 2. Skipped rows don't count.
                list.FirstInView = list.GetPlateCount();
            }
            list.AddPlateObj(row.GameObject);
        }

        void Choose(int id, GameObject mark)
        {
            SoundUtility.PlayBGM(id);
            // The old mark goes off before the new one goes on; the other way round, touching the
            // chosen row again would leave it without a mark.
            checked_mark.OrNull()?.SetActive(false);
            (checked_mark = mark).SetActive(true);
            Edited.bgmId = id;
        }
    }
}
