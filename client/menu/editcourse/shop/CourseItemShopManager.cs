using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What the course item shop sells, and its orders. The editor keeps one, so that palette and shop agree. One call at a
/// time.</summary>
public sealed class CourseItemShopManager
{
    private readonly SingleRequest m_requests = new();

    public static CourseItemShopManager GetInstance() => new();

    public SceneObject? SecneObject { get; set; }
    public List<CourseShopCategory> CourseItemShopCategoryList { get; set; } = [];
    public List<CourseShopPopData> CourseItemShopPopDataList { get; set; } = [];

    /// <summary>What the last order brought.</summary>
    public List<SimpleItem> AddItemList { get; set; } = [];

    /// <summary>Until a sale ends: from then on other prices hold.</summary>
    public bool IsRequestedCourseItemShopLineup =>
        CourseItemShopCategoryList.Count > 0
        && TimeUtility.GetNowUnixTime() is var now
        && CourseItemShopPopDataList.TrueForAll(pop => pop.endTime == 0 || now < pop.endTime);

    /// <summary>What was sold before stays until the answer is there.</summary>
    public void RequestCourseItemLineup(Action<bool>? on_recieved) =>
        m_requests.Ask(SecneObject, Api.CourseShopLineup, new(), on_recieved, answer =>
            (CourseItemShopCategoryList, CourseItemShopPopDataList) = (answer.categoryList.DeepClone()!, answer.popList.DeepClone()!)
        );

    public void RequestBuyContents(List<CourseShopContentsOrder> course_shop_contents_order_list, Action<bool>? on_recieved)
    {
        AddItemList = [];
        m_requests.Ask(
            SecneObject,
            Api.CourseShopBuyContents,
            new() { contentsOrderList = course_shop_contents_order_list.DeepClone()! },
            on_recieved,
            answer => AddItemList = answer.addItemList.DeepClone()!
        );
    }

    // Prices

    public CourseShopPopData? GetPopData(int contents_id) => CourseItemShopPopDataList.Find(pop => pop.contentsId == contents_id);

    /// <summary>What one costs now. The server cuts the same single-precision number to whole coins.</summary>
    public static int GetPrice(int price, CourseShopPopData? pop_data) =>
        pop_data is null ? price : (int)((pop_data.discount / -100f + 1) * price);
}
