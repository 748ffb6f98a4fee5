using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"courseShop/buyContents"</summary>
public class ApiTavrinRequestCourseShopBuyContents : ApiTavrinRequest
{
    public List<CourseShopContentsOrder> contentsOrderList = []; // the course items ordered, with quantities
}

/// <summary>"courseShop/buyContents"</summary>
public class ApiTavrinResponseCourseShopBuyContents : ApiTavrinResponse
{
    public List<SimpleItem> addItemList = []; // items received
}

/// <summary>"courseShop/lineup"</summary>
public class ApiTavrinRequestCourseShopLineup : ApiTavrinRequest;

/// <summary>"courseShop/lineup"</summary>
public class ApiTavrinResponseCourseShopLineup : ApiTavrinResponse
{
    public List<CourseShopCategory> categoryList = []; // the course-item shop's categories and contents
    public List<CourseShopPopData> popList = []; // contents marked with a pop-up label
}
