namespace Quenza.Nexo.IAP;

/// <summary>Identifies the store that sends a request to the payment service.</summary>
public class DeviceInfo
{
    public string? store = "direct_pay_android";
}
