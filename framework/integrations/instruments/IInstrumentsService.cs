using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Instruments;

/// <summary>
/// Fetches the device's public IP address, its location, and the server time. Each request calls one of its callbacks, in a later frame.
/// </summary>
public interface IInstrumentsService : IService
{
    void GetPublicIp(Action<string> successCallback, Action errorCallback);

    /// <param name="successCallback">Called with the IP address, the country and the location.</param>
    void GetPublicIpAndLocation(Action<string, string?, string?> successCallback, Action errorCallback);

    /// <param name="successCallback">Called with the server time, in Unix seconds.</param>
    void GetServerTimestamp(Action<long> successCallback, Action errorCallback);
}
