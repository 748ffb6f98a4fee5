using Tavrin.Client.Corvane;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Menu;

/// <summary>Last step: shows the account that was found, and moves it to this device. Nothing here is touched before it has
/// arrived.</summary>
public sealed class TakeoverLast : Component
{
    public enum SNSType
    {
        Google,
        GameCenter,
        Twitter,
        SignInWithApple,
    }

    public const string TEMPLATE_PATH = "Menu/Entrance/TakeoverLast";

    [SceneData]
    private Label m_name_text = null!;

    [SceneData]
    private Label m_level_text = null!;

    [SceneData]
    private Label m_text_question = null!;

    private readonly Notification m_notification = DataAsset.Get<Notification>();
    private string m_unique_id = "";
    private long m_contact_id;

    public SNSType SNS { get; set; }
    public HTTPConnection? ConfirmConnection { get; set; }

    protected override void OnFirstFrame()
    {
        (string unique_id, string name, int level, long contact_id)? found = ConfirmConnection?.Response switch
        {
            ApiTavrinResponseAuthGoogleConfirm r => (r.uniqueId, r.userName, r.level, r.contactId),
            ApiTavrinResponseAuthTwitterConfirm r => (r.uniqueId, r.userName, r.level, r.contactId),
            ApiTavrinResponseAuthIosConfirm r => (r.uniqueId, r.userName, r.level, r.contactId),
            ApiTavrinResponseAuthAppleConfirm r => (r.uniqueId, r.userName, r.level, r.contactId),
            _ => null,
        };
        if (found is { } account)
        {
            m_unique_id = account.unique_id ?? "";
            m_name_text.Text = account.name;
            m_level_text.Text = account.level.ToString();
            m_contact_id = account.contact_id;
            if (AccountRecord.Exists() && AccountRecord.Load().ContactID != m_contact_id)
                m_text_question.Text = "TEXT_ID_UI_TRANSFER_REPLACES";
        }
        else
        {
            ExceptionBoardHolder.NotifyException(ExceptionBoard.ExceptionType.HttpConnectionUnknownError);
            this.CloseWithAnimation();
        }
    }

    /// <summary>Who moves in is asked for consent first, if the service doesn't know the answer; whatever comes of it, the account
    /// follows.</summary>
    public void OnOk()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        string id = m_contact_id.ToString();
        CorvaneWrapper.RequestOpenConsentDialog(CorvaneWrapper.CheckStatus.LogIn, id, handle => handle.Submit(id), _ => RequestLoad());
    }

    public void OnCancel()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        this.CloseWithAnimation();
    }

    private void RequestLoad()
    {
        if (this == null || SceneStock.GetSceneObject(SceneID.Title) is not { } title)
            return;
        var device = new ApiTavrinRequestAuthGoogleLoad
        {
            uniqueId = m_unique_id,
            regionId = RomData.RegionID,
            lang = RomData.Language,
            platform = RomData.PlatformID,
            platformUserId = RomData.UserIdentifierEachPlatform,
            platformVersion = RomData.OperationSystemVersion,
            noticeToken = m_notification.Token,
            adId = RomData.AdvertisementId,
        };
        HTTPConnection call = SNS switch
        {
            SNSType.Google => title.HTTPRequest(Api.AuthGoogleLoad, device),
            SNSType.GameCenter => title.HTTPRequest(Api.AuthIosLoad, As<ApiTavrinRequestAuthIosLoad>(device)),
            SNSType.Twitter => title.HTTPRequest(Api.AuthTwitterLoad, As<ApiTavrinRequestAuthTwitterLoad>(device)),
            _ => title.HTTPRequest(Api.AuthAppleLoad, As<ApiTavrinRequestAuthAppleLoad>(device)),
        };
        call.OnSuccess.AddListener(loaded =>
        {
            ApiTavrinResponseAuthGoogleLoad account = As<ApiTavrinResponseAuthGoogleLoad>(loaded.Response!);
            MoveIn(
                new AccountRecord
                {
                    ID = account.userId,
                    Password = account.password,
                    ContactID = account.contactId,
                }
            );
            Destroy(GameObject);
        });
        call.OnError.AddListener(_ => Destroy(GameObject));
    }

    /// <summary>All services speak of the same fields, each in records of its own.</summary>
    private static T As<T>(object record)
        where T : class, new() => Json.Read<T>(Json.Write(record))!;

    private void MoveIn(AccountRecord record)
    {
        if (!AccountRecord.OverWrite(record))
        {
            ExceptionBoardHolder.NotifyException(ExceptionBoard.ExceptionType.AccountDataOverWriteError);
            return;
        }
        CacheDataHolder.Stock.Discard();
        m_notification.DiscardLocalNotification();
        HTTPQueue.SetAccountRecord(record);
        LocalData.Create();
        LocalData.GetInstance()!.IsTutorialClearedAttributionSend = true; // it was, on the other device
        LocalData.Save();
        CacheDataHolder.UserName.UserName = m_name_text.Text;
        CacheDataHolder.UserName.Save();
        var done = new SelectDialog.Arg(
            "TEXT_ID_UI_TITLE_WELCOME_BACK",
            "TEXT_ID_OK",
            parent: Transform.Parent as RectTransform,
            flag_button_auto_close: true
        );
        SelectDialog.Instantiate(done)?.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg("TEXT_ID_TAKEOVER_OK", flag_center: true)));
    }
}
