/*
 * Asks for banners with a request that adds no fields of its own.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"banner/bannerList"</summary>
public class ApiTavrinRequestBannerBannerList : ApiTavrinRequest;

/// <summary>"banner/bannerList"</summary>
public class ApiTavrinResponseBannerBannerList : ApiTavrinResponse
{
    /// <summary>
    /// Starts empty, not null, until assigned.
    /// </summary>
    public List<Banner> bannerList = []; // the home screen's banners
}
