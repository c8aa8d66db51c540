using System.Globalization;

namespace Quenza.Content.QLocalization;

/// <summary>The Thai names of days and months, which differ between operating systems.</summary>
internal static class ThaiNames
{
    private static readonly string[] Days = ["อาทิตย์", "จันทร์", "อังคาร", "พุธ", "พฤหัสบดี", "ศุกร์", "เสาร์"];
    private static readonly string[] AbbreviatedDays = ["อา.", "จ.", "อ.", "พ.", "พฤ.", "ศ.", "ส."];
    private static readonly string[] ShortestDays = ["อา", "จ", "อ", "พ", "พฤ", "ศ", "ส"];

    private static readonly string[] Months =
    [
        "มกราคม", "กุมภาพันธ์", "มีนาคม", "เมษายน", "พฤษภาคม", "มิถุนายน", "กรกฎาคม", "สิงหาคม", "กันยายน", "ตุลาคม", "พฤศจิกายน", "ธันวาคม", "",
    ];

    private static readonly string[] AbbreviatedMonths =
        ["ม.ค.", "ก.พ.", "มี.ค.", "เม.ย.", "พ.ค.", "มิ.ย.", "ก.ค.", "ส.ค.", "ก.ย.", "ต.ค.", "พ.ย.", "ธ.ค.", ""];

    /// <summary>
    /// Returns a copy of a Thai culture whose names of days and months are the same on all operating systems. Returns any other culture
    /// unchanged.
    /// </summary>
    public static CultureInfo Apply(CultureInfo culture)
    {
        if (!culture.Name.Equals("th-TH", StringComparison.OrdinalIgnoreCase))
        {
            return culture;
        }

        var thai = (CultureInfo)culture.Clone();
        var names = thai.DateTimeFormat;
        names.DayNames = Days;
        names.AbbreviatedDayNames = AbbreviatedDays;
        names.ShortestDayNames = ShortestDays;
        names.MonthNames = Months;
        names.MonthGenitiveNames = Months;
        names.AbbreviatedMonthNames = AbbreviatedMonths;
        names.AbbreviatedMonthGenitiveNames = AbbreviatedMonths;
        return thai;
    }
}
