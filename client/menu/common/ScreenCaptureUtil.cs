/*
 * Copies the window into a texture, shows it in a dialog and, if the player agrees, writes it as
 * an image file through the Android bridge. CaptureScreenWithMark prepares the screen, waits for
 * the frame to be drawn and then goes through CaptureScreenWithConfirm. The Write methods report
 * success as a bool and show nothing; TellKept turns that into a message.
 */
using System.Collections;

namespace Tavrin.Client.Menu;

/// <summary>Pictures of the screen for the player to keep.</summary>
public static class ScreenCaptureUtil
{
    private const int QUALITY = 75;

    /// <summary>A routine: hides a screen's keys and notes, puts the mark on the picture and asks whether to keep it.</summary>
    public static IEnumerator CaptureScreenWithMark(GameObject? hidden, bool is_play_camera_se)
    {
        GameObject? resident = SceneStock.GetSceneObject(SceneID.Resident).OrNull()?.GameObject;
        resident?.GetComponentInChildren<TouchEffect>(true)?.ForceStop();
        SSWatermark? mark = resident?.GetComponentInChildren<SSWatermark>(true);
        hidden.OrNull()?.SetActive(false);
        mark.OrNull()?.EnableMark();
        DialogShade.Lift();
        PlatformToast.Clear();
        MissionAchievementDisplay.GiveWay();
        // The changes above must come before this wait, because the capture reads what this frame
        // has drawn.
        yield return WaitEndOfFrame.Instance; // drawn, and not yet handed to the screen
        CaptureScreenWithConfirm(is_play_camera_se);
        // The pixels are already read when the call returns, though the question is still open, so
        // the screen can be restored at once.
        hidden.OrNull()?.SetActive(true);
        mark.OrNull()?.DisableMark();
    }

    public static void CaptureScreenWithConfirm(bool is_play_camera_se = true)
    {
        Texture texture = CaptureScreen();
        if (is_play_camera_se)
            PlayCameraSE();
        // The sprite is needed as long as the question is open: either answer disposes it, on
        // saving only after the write has been tried.
        var sprite = new Sprite(texture);
        SelectDialog? dialog = MenuUtility.InstantiateSelectDialog(
            "TEXT_ID_CONFIRM_SAVE_CAPTURE",
            "TEXT_ID_EXECUTE_SAVE",
            () =>
            {
                TellKept(WriteJPGImage(texture));
                sprite.Dispose();
            },
            "TEXT_ID_CANCEL",
            sprite.Dispose
        );
        dialog?.AddPartsObj(ImageLayout.Instantiate(new ImageLayout.Arg(Parent: null, sprite, OnClicked: null)));
    }

    /// <summary>Tells the player whether a picture was written.</summary>
    public static void TellKept(bool is_written)
    {
        if (is_written)
            PlatformToast.Show(TextTable.GetText("TEXT_ID_UI_PICTURE_SAVED"));
        else
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_FILEIO_ERROR", flag_error_se: true);
    }

    public static Texture CaptureScreen() => new(App.Current.Window.Width, App.Current.Window.Height, App.Current.Drawing.ReadWindow());

    public static void PlayCameraSE() => SoundUtility.PlayMenuSE(OutGame_SE.Menu_Camera_Shutter);

    public static bool WriteJPGImage(Texture? texture) => WriteJPGImage(texture, NameOfNow(".jpg"));

    public static bool WriteJPGImage(Texture? texture, string file_name) =>
        texture.IsAlive() && Write(() => texture.EncodeJpeg(QUALITY), file_name);

    public static bool WritePNGImage(Texture? texture) => texture.IsAlive() && Write(texture.EncodePng, NameOfNow(".png"));

    /// <summary>
    /// Local time to the second on a 24-hour clock: 14:07:09 gives _140709 before the ending.
    /// </summary>
    private static string NameOfNow(string ending) => App.Current.Clock.Now.ToLocalTime().ToString("yyyyMMdd_HHmmss") + ending;

    /// <summary>
    /// Takes the encoder as a function, so nothing is encoded without a name and a device, and the
    /// listed exceptions from encoding also end as a logged false. Other kinds reach the caller.
    /// </summary>
    private static bool Write(Func<byte[]> encode, string file_name)
    {
        if (file_name.Length == 0 || AndroidPluginBridge.Bridge is not { } device)
            return false;
        try
        {
            device.WriteImageFile(encode(), file_name);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or InvalidOperationException)
        {
            FileIO.SendExceptionLog(e);
            return false;
        }
    }
}
