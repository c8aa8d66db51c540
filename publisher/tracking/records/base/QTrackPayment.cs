namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>The fields shared by all events about payments.</summary>
public class QTrackPayment(string? eventName, string? eventVersion) : QTrackTimedRecord(eventName, eventVersion)
{
    public double? Amount1 { set => Put("amount1", value); }

    public double? Amount2 { set => Put("amount2", value); }

    public string? Currency1 { set => PutText("currency1", value); }

    public string? Kingdom { set => PutText("kingdom", value); }

    public double? LocalAmount { set => Put("local_amount", value); }

    public string? LocalCurrencyCode { set => PutText("local_currency_code", value); }

    public string? Phylum { set => PutText("phylum", value); }

    public long? PlayerId { set => Put("playerId", value); }

    public string? Provider { set => PutText("provider", value); }

    public long? ReceiptId { set => Put("receiptId", value); }

    public long? ServiceTs { set => Put("service_ts", value); }

    public string? Status { set => PutText("status", value); }

    public string? TransId { set => PutText("transId", value); }

    public string? TransactionType { set => Put("transactionType", value); }
}
