namespace Quenza.Nexo.IAP;

/// <summary>The device information that the payment service requires. It contains only the name of the store.</summary>
public class DeviceInfo
{
    public string? store = "direct_pay_android";
}
