namespace Quenza.Nexo.IAP;

/// <summary>The store that a request to the payment service comes from.</summary>
public class DeviceInfo
{
    public string? store = "direct_pay_android";
}
