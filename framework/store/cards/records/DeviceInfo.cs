namespace Quenza.Nexo.IAP;

/// <summary>From where somebody buys.</summary>
public class DeviceInfo
{
    public string? store = "direct_pay_android";
}
