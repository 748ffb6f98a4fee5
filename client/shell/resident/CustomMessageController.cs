/*
 * Gathers messages in a static list and sends them as one request through HTTPQueue. SendMessage
 * adds to the list and starts a coroutine if none is waiting; that coroutine calls Flush, which
 * can also be called directly to send sooner.
 */
using System.Collections;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Shell;

/// <summary>Sends diagnostic messages of players whom the server has marked for it, gathered over two seconds.</summary>
public static class CustomMessageController
{
    public enum Category
    {
        Test = 0,
        NetworkError = 2,
    }

    private const int kUserFlag = 101069;
    private const float kFlushWaitTime = 2;

    private static List<CustomMessage> s_message_list = [];
    private static Routine? s_store_routine;

    public static int StoreCount => s_message_list.Count;

    public static void SendMessage(Category category, string format, params object?[] arguments)
    {
        if (!UserDataHolder.UserInfo.HasUserFlag(kUserFlag))
            return;
        s_message_list.Add(
            new CustomMessage
            {
                category = (int)category,
                message = string.Format(format, arguments),
                eventAt = (uint)TimeUtility.GetNowUnixTime(),
            }
        );
        // The wait runs from the first message and isn't prolonged by later ones: messages at 0
        // and 1.5 seconds leave together at about 2.
        if (s_store_routine is null or { IsOver: true })
            s_store_routine = CoroutineHelper.StartStaticCoroutine(FlushLater());
    }

    public static void Flush()
    {
        if (s_message_list.Count == 0)
            return;
        HTTPQueue.Enqueue(Api.UserCustomizeMessages, new() { messages = s_message_list });
        // A new list, not Clear: the request was given the old one and would lose its messages.
        s_message_list = [];
    }

    private static IEnumerator FlushLater()
    {
        yield return new WaitRealSeconds(kFlushWaitTime);
        Flush();
    }
}
