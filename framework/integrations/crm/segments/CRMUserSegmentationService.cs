using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Json;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.User;

namespace Vrelworks.Framework.Services.CRM;

/// <summary>Fetches the marketing segments that the player belongs to.</summary>
public interface ICRMUserSegmentationService : IService
{
    void FetchUserSegments(Action successCallback, Action errorCallback);

    /// <summary>Returns the player's marketing segments from the last successful fetch, or an empty list.</summary>
    List<string> GetUserSegments();
}

/// <inheritdoc cref="ICRMUserSegmentationService"/>
public class CRMUserSegmentationService : AbstractService, ICRMUserSegmentationService
{
    [ServiceDependency(typeof(IUserService))]
    private readonly IUserService? _userService = null;

    [ServiceDependency(typeof(IAnalyticsService))]
    private readonly IAnalyticsService? _analyticsService = null;

    private ICRMUserSegmentationServiceApiAdapter? _adapter;
    private List<string>? _localUserSegmentsCache;

    public void Awake() => _adapter = new VrelCRMUserSegmentationServiceApiAdapter(VrelCRMServiceApiAdapter.BackendAdapterData);

    public void Start()
    {
    }

    public void Destroy()
    {
    }

    public void FetchUserSegments(Action successCallback, Action errorCallback)
    {
        if (errorCallback == null)
        {
            throw VXExceptionHelper.CreateException(VXCoreErrors.GenericException, GetType(), [
                $"CRMService.FetchUserSegments method cannot be executed! errorCallback cannot be found! [source:{GetType().Name}]",
            ]);
        }

        if (successCallback == null)
        {
            errorCallback();
            return;
        }

        _adapter!.FetchUserSegments(
            new FetchUserSegmentsRequest(_userService!.GetUserId()),
            response =>
            {
                var segments = response.userSegments ?? [];
                _localUserSegmentsCache = [.. segments];
                if (segments.Count > 0)
                {
                    var parameters = new Dictionary<string, string?> { ["segments"] = _localUserSegmentsCache.Serialize() };
                    _analyticsService?.TrackEvent("segment", parameters);
                }

                successCallback();
            },
            _ => errorCallback(),
            skipValidation: false);
    }

    public List<string> GetUserSegments() => [.. _localUserSegmentsCache ?? []];
}
