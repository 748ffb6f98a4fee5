/*
 * Fills the player's profile screen from several sources that arrive at different times. The ids
 * are written once on initialisation, the name is copied from the user info on each update, and
 * the miles come with the HTTP connection that is set on the scene.
 */
using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Menu;

/// <summary>The player's name, numbers and miles.</summary>
[SceneBehaviour]
public sealed class OptionUser : Component
{
    [SceneData]
    private Label m_racer_name_text = null!;

    [SceneData]
    private Label m_user_id_text = null!;

    [SceneData]
    private Label m_profile_id_text = null!;

    [SceneData]
    private Label m_season_mile_text = null!;

    [SceneData]
    private Label m_total_mile_text = null!;

    private readonly UserInfo m_user_info = UserDataHolder.UserInfo;

    private static string ContactId => (HTTPQueue.GetAccountRecord()?.ContactID ?? 0).ToCommaString();

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        OptionFooter.Show(scene);
        m_user_id_text.Text = ContactId;
        m_profile_id_text.Text = m_user_info.Body.profileId;
    }

    /// <summary>The miles come with the scene.</summary>
    [CalledOnSceneHTTPConnectionSet]
    private void OnHTTPConnectionSet(HTTPConnection connection)
    {
        // A connection that is already complete is read at once; one still running gets both
        // listeners, so success and failure alike end in ShowMiles.
        if (connection.IsComplete)
        {
            ShowMiles(connection);
            return;
        }
        connection.OnSuccess.AddListener(ShowMiles);
        connection.OnError.AddListener(ShowMiles);
    }

    private void ShowMiles(HTTPConnection connection)
    {
        // A listener can run after this component is destroyed, and the labels must not be touched
        // then.
        if (this == null)
            return;
        // A failed connection or a response of another type gives null, and both labels show "--";
        // a real zero is still shown as a number.
        ApiTavrinResponseUserAchievement? miles = connection.IsSuccess ? connection.Response as ApiTavrinResponseUserAchievement : null;
        m_season_mile_text.Text = miles?.currentSeasonPoint.ToCommaString() ?? "--";
        m_total_mile_text.Text = miles?.totalSeasonPoint.ToCommaString() ?? "--";
    }

    /// <summary>
    /// Copied anew each time, so a name changed on the naming scene appears here without any
    /// message to this screen.
    /// </summary>
    protected override void OnUpdate() => m_racer_name_text.Text = m_user_info.Body.name;

    public void OnUserNameChange()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuUtility.OpenSceneNamingForRacer(null);
    }

    public void OnCopyId()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuUtility.CopyToClipBoard(ContactId);
        CustomMessageController.SendMessage(CustomMessageController.Category.Test, "CopyID = {0}", ContactId);
    }
}
