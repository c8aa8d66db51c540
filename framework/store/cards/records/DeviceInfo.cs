namespace Quenza.Nexo.IAP;

/// <summary>Tells the payment service which store a request comes from.</summary>
public class DeviceInfo
{
    public string? store = "direct_pay_android";
}
