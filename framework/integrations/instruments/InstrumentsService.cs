using Vrelworks.Framework.Core.Network.Rest;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Instruments;

/// <summary>Fetches data from the studio's location and time servers. The signatures of responses are not checked.</summary>
public class InstrumentsService : AbstractService, IInstrumentsService
{
    private IInstrumentsServiceLocationApiAdapter? _locationApiAdapter;
    private IInstrumentsServiceTimeApiAdapter? _timeApiAdapter;

    public void Awake()
    {
        _locationApiAdapter = new VrelInstrumentsServiceLocationApiAdapter(new RestAdapterData(
            InstrumentsServiceConsts.ServiceModuleName,
            InstrumentsServiceConsts.SdkVersion,
            InstrumentsServiceConsts.LocationApi.SharedSecret,
            InstrumentsServiceConsts.LocationApi.Urls));
        _timeApiAdapter = new VrelInstrumentsServiceTimeApiAdapter(new RestAdapterData(
            InstrumentsServiceConsts.ServiceModuleName, InstrumentsServiceConsts.SdkVersion, "", InstrumentsServiceConsts.TimeApi.Urls));
    }

    public void Start()
    {
    }

    public void Destroy()
    {
    }

    public void GetPublicIp(Action<string> successCallback, Action errorCallback) => SendRequest(
        nameof(GetPublicIp),
        () => _locationApiAdapter!.GetPublicIp(
            response => PassIpAddress(response.ipAddress, successCallback, errorCallback), _ => errorCallback(), skipValidation: true),
        errorCallback);

    public void GetPublicIpAndLocation(Action<string, string?, string?> successCallback, Action errorCallback) => SendRequest(
        nameof(GetPublicIpAndLocation),
        () => _locationApiAdapter!.GetPublicIpAndLocation(
            response => PassIpAddress(
                response.ipAddress, address => successCallback(address, response.country, response.location), errorCallback),
            _ => errorCallback(),
            skipValidation: true),
        errorCallback);

    public void GetServerTimestamp(Action<long> successCallback, Action errorCallback) => SendRequest(
        nameof(GetServerTimestamp),
        () => _timeApiAdapter!.GetServerTimestamp(response => successCallback(response.responseTimestamp), _ => errorCallback(), skipValidation: true),
        errorCallback);

    private static void PassIpAddress(string? address, Action<string> successCallback, Action errorCallback)
    {
        if (string.IsNullOrEmpty(address))
        {
            errorCallback();
        }
        else
        {
            successCallback(address);
        }
    }

    private void SendRequest(string operation, Action send, Action errorCallback)
    {
        try
        {
            send();
        }
        catch (Exception e)
        {
            logger.Error($"An exception occured during adapter.{operation} remote call.", e);
            errorCallback();
        }
    }
}
