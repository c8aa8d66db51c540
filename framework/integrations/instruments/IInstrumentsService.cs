using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Instruments;

/// <summary>Tells how the studio's servers see this device. Each question ends in one of its callbacks, in a later frame.</summary>
public interface IInstrumentsService : IService
{
    void GetPublicIp(Action<string> successCallback, Action errorCallback);

    /// <param name="successCallback">Takes address, country and location.</param>
    void GetPublicIpAndLocation(Action<string, string?, string?> successCallback, Action errorCallback);

    /// <param name="successCallback">Takes Unix seconds.</param>
    void GetServerTimestamp(Action<long> successCallback, Action errorCallback);
}
