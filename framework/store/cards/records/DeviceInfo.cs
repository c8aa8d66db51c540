namespace Quenza.Nexo.IAP;

/// <summary>Tells the payment service from which store a request comes.</summary>
public class DeviceInfo
{
    public string? store = "direct_pay_android";
}
