using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Play;

// What a player does.
public sealed partial class RunningGame
{
    private const int FIRST_KIT = 20101200;

    /// <summary>A new player with the first machine.</summary>
    public void LogInWithMachine()
    {
        Routine login = App.Routines.Start(DebugAccount.LogIn());
        FramesUntil(() => login.IsOver);
        Ask(Api.TutorialMachineSelect, new() { selectId = 1 });
        Unpack(FIRST_KIT);
        UserDataHolder.SetDirtyAll();
    }

    /// <summary>Machines out of their boxes, and wrapped parts. On the server; the game hears of it when it asks.</summary>
    public void Unpack(params int[] boxes) =>
        Ask(
            Api.ItemConsume,
            new()
            {
                consumeItemList =
                [
                    .. boxes.Select(static box => new ConsumeItem
                    {
                        itemId = box,
                        rarity = 1,
                        consumeQuantity = 1,
                    }),
                ],
            }
        );

    /// <summary>As if the player had been through these lessons, or through all that can be skipped.</summary>
    public void SkipLessons(params List<int> lessons)
    {
        Ask(Api.TutorialSkip, new() { tutorialIds = lessons });
        UserDataHolder.UserInfo.SetDirty();
    }

    /// <summary>Only these lessons are still to come.</summary>
    public void LeaveLessons(params List<int> lessons)
    {
        OnServer(request =>
        {
            request.Player.Lessons = lessons;
            request.Store.Save(request.Player);
        });
        ReadPlayer();
    }

    /// <summary>On the server; the game hears of it when it asks.</summary>
    public int FoundTeam(string name = "Two wheels", string shortName = "TWO", int status = 0) =>
        Ask(
            Api.TeamCreate,
            new()
            {
                name = name,
                shortName = shortName,
                emblem = "Emblem103",
                status = status,
            }
        ).team!.userTeamId;

    /// <summary>The client learns what has changed about the player on the server.</summary>
    public void ReadPlayer()
    {
        UserDataHolder.UserInfo.SetDirty();
        UserDataHolder.UserInfo.Synchronize();
        FramesUntil(UserDataHolder.UserInfo.IsSynchronized);
    }

    public T Ask<TRequest, T>(Command<TRequest, T> command, TRequest request)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        HTTPConnection call = HTTPQueue.Enqueue(command, request);
        FramesUntil(() => call.IsComplete);
        Assert.True(call.IsSuccess, $"{command}: {call.Result}");
        return (T)call.Response!;
    }

    /// <summary>Once it can be touched, and has come to rest.</summary>
    public void Tap(string what)
    {
        Await();
        Wait(60);
        Await(); // a call to the server covers everything for a moment
        Assert.True(ScreenSearch.FindTouchable(App, what) is not null, what + "\n" + ScreenSearch.Dump(App));
        Touch(ScreenSearch.FindTouchable(App, what)!.Value.point);

        void Await()
        {
            for (int frame = 0; frame < 3000 && ScreenSearch.FindTouchable(App, what) is null; frame++)
                App.RunFrame();
        }
    }

    /// <summary>The word on a stage's course comes by itself before the race.</summary>
    public void HearAdvice()
    {
        FramesUntil(static () => SceneStock.Contains(SceneID.Talk));
        RaceSceneTests.PlayUntil(this, static () => !SceneStock.Contains(SceneID.Talk));
    }

    public void Touch(System.Numerics.Vector2 point)
    {
        App.Input.Touch(0, point, TouchPhase.Began);
        App.RunFrame();
        App.Input.Touch(0, point, TouchPhase.Ended);
        Wait(30);
    }

    public void PressBack()
    {
        App.Input.Press("Escape");
        Wait(1);
        App.Input.Release("Escape");
    }

    /// <summary>Taps through whatever comes, races too, until a scene stands.</summary>
    public void Come(SceneID scene)
    {
        while (true)
        {
            RaceSceneTests.PlayUntil(this, () => Stands(scene) || Stands(SceneID.RaceAdviceDialog) && !SceneStock.Contains(SceneID.Talk));
            if (Stands(scene))
                return;
            Tap("Close"); // a race was lost
        }

        static bool Stands(SceneID id) => SceneStock.Contains(id) && !SceneStock.IsLoadingScene && !SceneStock.IsClosingScene;
    }

    /// <summary>The text is on the screen, or comes without a touch.</summary>
    public void See(string text)
    {
        for (int frame = 0; frame < 3000 && !ScreenSearch.IsShown(App, text); frame++)
            App.RunFrame();
        Assert.True(ScreenSearch.IsShown(App, text), text + "\n" + ScreenSearch.Dump(App));
    }

    /// <summary>Answers a question with Return.</summary>
    public void SayYes(string question)
    {
        See(question);
        Wait(60);
        App.Input.Press("Return");
        Wait(1);
        App.Input.Release("Return");
        FramesUntil(() => !ScreenSearch.IsShown(App, question));
    }

    /// <summary>Into the input that a field opens, in place of what stands there.</summary>
    public void Write(string field, string text)
    {
        Tap(field);
        Tap("m_name_input_field");
        Scene.GetComponentInChildren<InputField>()!.Text = text;
        Tap("OK");
    }

    /// <summary>Fetches the player's tables anew.</summary>
    internal void Refresh(params IEnumerable<UserDataBase> tables)
    {
        foreach (UserDataBase table in tables)
        {
            table.Synchronize();
            FramesUntil(table.IsSynchronized);
        }
    }

    public void Wait(int frames)
    {
        for (int i = 0; i < frames; i++)
            App.RunFrame();
    }
}
