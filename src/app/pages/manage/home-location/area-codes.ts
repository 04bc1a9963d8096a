import { HttpClient } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { type Observable, catchError, map, of, timeout } from 'rxjs';
import { publicFile } from '../../../service/api/public-files';
import { TextService } from '../../../service/text.service';
import { type Place, places } from './places';

const DOWNLOAD_MS = 20_000;

/** The places where a home can lie. */
@Injectable({ providedIn: 'root' })
export class AreaCodes {
  private readonly http = inject(HttpClient);
  private readonly texts = inject(TextService);

  /** The provinces, in the user's language; none when the list can't be had. */
  load(): Observable<Place[]> {
    return this.http.get<unknown>(publicFile('weatherAreaCode', this.texts.language)).pipe(
      timeout(DOWNLOAD_MS),
      map(places),
      catchError(() => of([])),
    );
  }
}
