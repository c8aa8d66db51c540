using Quenza.Core.JsonUtil;

namespace Quenza.Ads;

/// <summary>The configuration received from the ad servers, both as text and, if it is a JSON object, as a dictionary.</summary>
public class GetConfigResponse(string? initConfig)
{
    public string? InitConfig => initConfig;

    public Dictionary<string, object?>? InitConfigDictionary { get; } = Json.Deserialize(initConfig) as Dictionary<string, object?>;
}

public interface IGetConfigRequest
{
    void Execute(Action<GetConfigResponse> getConfigSuccess, Action<RequestFailedResponse> getConfigFailure, int retryLimit);
}

/// <summary>Requests the session configuration from the ad servers.</summary>
public class GetConfigRequest : IGetConfigRequest
{
    private readonly BaseAdEngineRequest _request;

    /// <param name="overrideAuthToken">The token of the player's session at the publisher.</param>
    public GetConfigRequest(string? playerId, string? overrideAuthToken)
    {
        _request = new BaseAdEngineRequest(SetEndpoint(new AdEngineRequestParameters { AuthToken = overrideAuthToken }));
        if (!string.IsNullOrWhiteSpace(playerId))
        {
            _request.AddToContext("alternateUserId.playerId", playerId);
            AddCrashData();
        }
    }

    public GetConfigRequest(AdEngineRequestParameters? parameters = null)
    {
        _request = new BaseAdEngineRequest(SetEndpoint(parameters ?? new AdEngineRequestParameters()));
        AddCrashData();
    }

    public void Execute(Action<GetConfigResponse> getConfigSuccess, Action<RequestFailedResponse> getConfigFailure, int retryLimit) =>
        _request.SendRequest(text => getConfigSuccess(new GetConfigResponse(text)), getConfigFailure, retryLimit);

    private static AdEngineRequestParameters SetEndpoint(AdEngineRequestParameters parameters)
    {
        parameters.Path = "getInitConfig";
        parameters.HttpMethod = "POST";
        return parameters;
    }

    private void AddCrashData()
    {
        _request.AddToContext("custom.qade_crashData.didCrashLastSession", NativeInterface.DidLastSessionCrash());
        _request.AddToContext("custom.qade_crashData.timeSinceLastCrashMs", NativeInterface.TimeSinceLastCrashMs());
    }
}
