using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The publisher's client ID for this type of device (phone or tablet).</summary>
public static class QClientId
{
    private const int AndroidPhone = 3;
    private const int AndroidTablet = 13;

    public static int Value => DeviceInfo.IsTablet() ? AndroidTablet : AndroidPhone;
}
